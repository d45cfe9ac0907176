/** Request options that bypass the HTTP cache. */
export const uncached: RequestInit = {headers: {'Cache-Control': 'no-cache'}}
