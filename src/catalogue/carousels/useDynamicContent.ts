import {useCallback, useMemo} from 'react'
import {type DynamicContentItem, fetchDynamicContent} from '#/data/api/dynamicContent'
import {useAsyncData} from '#/data/hooks/useAsyncData'

type DynamicRow = {
  /** Null until loaded, and if the collection is empty. */
  items: (DynamicContentItem & {id: string})[] | null
  /** False after a failed request, and if the collection is empty. */
  isVisible: boolean
}

const withId = (item: DynamicContentItem, index: number) => ({...item, id: (item.objectType && item[item.objectType]?.id) || `dynamic-${index}`})

/** The cards of a collection that the server personalizes. */
export function useDynamicContent(id: string): DynamicRow {
  const {data} = useAsyncData(useCallback(() => fetchDynamicContent({id}), [id]))
  return useMemo(() => {
    const items = data?.content.length ? data.content.map(withId) : null
    return {items, isVisible: data === undefined || items !== null}
  }, [data])
}
