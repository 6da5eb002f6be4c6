export { receiveNativeUploads } from './events'
export { removeNativeUpload, resumeNativeUpload, uploadViaNativePlugin } from './transport'
