import {CUSTOMER_DATA_KEY, keyOf} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {Customer} from '#/data/content/records'

// Caches each user's customer record on the device, so that the subscription tier is known before the first response.

const asyncCustomerDataPath = (user: string) => keyOf(CUSTOMER_DATA_KEY, user)

export async function persistCustomerData(customer?: Customer | null): Promise<void> {
  if (customer?.user) void setAsyncStorageItem(asyncCustomerDataPath(customer.user), customer)
}

export const getPersistedCustomerData = (user: string) => getAsyncStorageItem<Customer>(asyncCustomerDataPath(user))
