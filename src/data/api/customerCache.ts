import {CUSTOMER_DATA_KEY, keyOf} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {Customer} from '#/data/content/records'

// Each listener of the device has a copy of the own record, so that the tier is known before the network answers.

const asyncCustomerDataPath = (user: string) => keyOf(CUSTOMER_DATA_KEY, user)

export async function persistCustomerData(customer?: Customer | null): Promise<void> {
  if (customer?.user) void setAsyncStorageItem(asyncCustomerDataPath(customer.user), customer)
}

export const getPersistedCustomerData = (user: string) => getAsyncStorageItem<Customer>(asyncCustomerDataPath(user))
