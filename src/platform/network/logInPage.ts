const NETWORK_AUTHENTICATION_REQUIRED = 511

/** A hotel's or a train's network answers for every address with its own page until the user has logged in there. No service of ours answers with a page. */
export const isLogInPage = ({ok, status, headers}: Response): boolean =>
  status === NETWORK_AUTHENTICATION_REQUIRED || (ok && /^text\/html/i.test(headers.get('Content-Type') ?? ''))
