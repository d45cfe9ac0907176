import {freshPhones} from '../../tools/bundles.mjs'

/** Before the first journey on a phone: none runs on bundles older than the code. */
export default async function setup() {
  if (!(await freshPhones())) throw new Error('The application does not build for phones.')
}
