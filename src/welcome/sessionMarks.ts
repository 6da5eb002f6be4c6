/** Set while a silent sign-on is under way. */
export const SILENT_SIGN_ON_MARK = 'palvano:silent-sso-tried'
/** Set once this tab's visit was counted. */
export const VISIT_MARK = 'palvano:marketing-welcome-opened'
