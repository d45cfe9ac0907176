import {type ReactNode, useState} from 'react'
import {Provider} from 'react-redux'
import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {type AppAction, type AppDispatch, type AppThunk, rootReducer} from '#/data/store/rootReducer'

export type Event = AppAction | AppThunk

/** Provides a separate store, after dispatching these actions. */
export function WithStore({events, children}: {events: Event[]; children: ReactNode}) {
  const [store] = useState(() => {
    const created = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
    for (const event of events) created.dispatch(event)
    return created
  })
  return <Provider store={store}>{children}</Provider>
}
