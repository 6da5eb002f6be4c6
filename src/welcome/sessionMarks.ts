/** Set while the page is left for a silent sign-in. */
export const SILENT_SIGN_ON_MARK = 'palvano:silent-sso-tried'
/** Set once this tab's visit was counted. */
export const VISIT_MARK = 'palvano:marketing-welcome-opened'
