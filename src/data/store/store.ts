import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {type AppDispatch, rootReducer} from './rootReducer'

export const appStore = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
