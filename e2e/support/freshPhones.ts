import {freshPhones} from '../../tools/bundles.mjs'

/** Global setup: builds the phone bundles if their sources have changed. */
export default async function setup() {
  if (!(await freshPhones())) throw new Error('The application does not build for phones.')
}
