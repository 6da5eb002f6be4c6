export {
  assertRequestBinding,
  createBoundRequestContext,
  readRequestBinding,
  setRequestBinding,
  type IdentitySource,
  type RequestBinding,
  type RequestContext,
} from './binding'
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
export { readJson, readJsonOrNull, readVoid, toApiError } from './readers'
export { toSearchParams } from './searchParams'
export { AUTHORIZATION_SCOPE_RECONCILE_EVENT } from './signedInRequest'
