import {useEffect, useState} from 'react'
import {whenAnswered} from '#/core/order/lateAnswers'
import {type DynamicContentItem, fetchDynamicContent} from '#/data/api/dynamicContent'

type DynamicRow = {
  /** Null until a collection with content has arrived. */
  items: (DynamicContentItem & {id: string})[] | null
  /** False when the collection cannot be had or is empty. */
  isVisible: boolean
}

const withId = (item: DynamicContentItem, index: number) => ({...item, id: (item.objectType && item[item.objectType]?.id) || `dynamic-${index}`})

/** The cards of a collection that the server assembles. */
export function useDynamicContent(id: string): DynamicRow {
  const [row, setRow] = useState<DynamicRow>({items: null, isVisible: true})
  useEffect(
    () =>
      whenAnswered(fetchDynamicContent({id}), answer => {
        const content = answer?.content
        setRow(shown => (content?.length ? {items: content.map(withId), isVisible: true} : {...shown, isVisible: false}))
      }),
    [id],
  )
  return row
}
