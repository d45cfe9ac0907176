import {freshPages} from '../../tools/bundles.mjs'

/** Before the first journey: none runs on a bundle older than the code. */
export default async function setup() {
  if (!(await freshPages())) throw new Error('The application does not build.')
}
