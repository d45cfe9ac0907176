import {freshPages} from '../../tools/bundles.mjs'

/** Global setup: builds the web pages if their sources have changed. */
export default async function setup() {
  if (!(await freshPages())) throw new Error('The application does not build.')
}
