export { receiveNativeUploads } from './events'
export { forgetFile, forgetOldFiles, keepFile, listKeptFiles, type KeptFile } from './keptFiles'
export { removeNativeUpload, resumeNativeUpload, uploadViaNativePlugin } from './transport'
