const NETWORK_AUTHENTICATION_REQUIRED = 511

/** Detects a captive portal: a hotel's or train's Wi-Fi responds to every request with its log-in page. Our own services never respond with HTML. */
export const isLogInPage = ({ok, status, headers}: Response): boolean =>
  status === NETWORK_AUTHENTICATION_REQUIRED || (ok && /^text\/html/i.test(headers.get('Content-Type') ?? ''))
