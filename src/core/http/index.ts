export {
  apiClient,
  apiV2Client,
  createApiClient,
  getPublicApiClient,
  getPublicSubmitApiClient,
  getPublicUploadClient,
  setIdentitySource,
  type ApiClient,
} from './clients'
export {
  readContent,
  readGone,
  readJson,
  readJsonOrNull,
  readList,
  readText,
  readVoid,
  toApiError,
} from './readers'
export { toSearchParams } from './searchParams'
export { asPersonOfNow, type IdentitySource } from './signedInRequest'
