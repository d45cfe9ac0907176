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
  const {answer} = useAsyncData(useCallback(() => fetchDynamicContent({id}), [id]))
  return useMemo(() => {
    const items = answer?.content.length ? answer.content.map(withId) : null
    return {items, isVisible: answer === undefined || items !== null}
  }, [answer])
}
