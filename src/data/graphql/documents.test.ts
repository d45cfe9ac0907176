import {readFileSync} from 'node:fs'
import {buildSchema, executeSync, type GraphQLFieldResolver, getNullableType, isEnumType, isListType, isObjectType, parse} from 'graphql'
import {expect, test} from 'vitest'
import {type Document, documentOf} from './document'
import * as cars from './documents/cars'
import * as content from './documents/content'
import * as discovery from './documents/discovery'
import * as history from './documents/history'
import * as listener from './documents/listener'
import * as mutations from './documents/mutations'
import * as screens from './documents/screens'
import * as shows from './documents/shows'
import {createResponseCache} from './responseCache'
import {validateData} from './validateResponse'

const variables = {includeSelectedSeason: true}
// Every argument becomes optional, so that a document can be answered without any.
const lenient = (text: string) => text.replaceAll('!', '')
const schema = buildSchema(lenient(readFileSync(new URL('../../../backend/schema.graphql', import.meta.url), 'utf8')))

/** One record of each type, whose every text says where it stands. */
const answerField: GraphQLFieldResolver<unknown, unknown> = (_record, _arguments, _context, {fieldName, returnType}) => {
  const value = (type: unknown): unknown => {
    const wanted = getNullableType(type as typeof returnType)
    if (isListType(wanted)) return [value(wanted.ofType)]
    if (isObjectType(wanted)) return {}
    if (isEnumType(wanted)) return wanted.getValues()[0]?.value
    return {Int: 1, Float: 0.5, Boolean: true}[String(wanted)] ?? fieldName
  }
  return value(returnType)
}

type Question = {document: Document; answer: object}
const questions = Object.values({...cars, ...content, ...discovery, ...history, ...listener, ...mutations, ...screens, ...shows}).flatMap(
  (text): Question[] => {
    if (!/^\s*(query|mutation)/.test(text)) return []
    const document = documentOf(lenient(text))
    const {data} = executeSync({schema, document: parse(document.text), variableValues: variables, fieldResolver: answerField})
    return [{document, answer: JSON.parse(JSON.stringify(data))}]
  },
)

test('good answers pass the check as they are', () => {
  for (const {document, answer} of questions) expect(validateData(document.fields, answer), document.name).toEqual(answer)
})

const follows = documentOf('{ follows { items { id title duration images { url } } } }').fields
const one = {id: '1', title: 'Kiln', duration: 60, images: [{url: 'a.png'}]}

test.each([
  ['nulls in a list', {items: [null, one, null]}, {items: [one]}],
  ['a list that is null', {items: null}, {items: []}],
  ['a record in place of a list', {items: one}, {items: []}],
  ['a text in place of a record', {items: ['one', one]}, {items: [one]}],
  ['numbers and texts in each other’s place', {items: [{...one, id: 1, duration: '60'}]}, {items: [one]}],
  ['a record in place of a text', {items: [{...one, title: {en: 'Kiln'}, images: {url: 'a.png'}}]}, {items: [{...one, title: null, images: null}]}],
  ['fields that are missing', {items: [{id: '1'}]}, {items: [{id: '1', title: null, duration: null, images: null}]}],
])('%s do no harm', (_fault, answer, expected) => {
  expect(validateData(follows, {follows: answer})).toEqual({follows: expected})
})

test.each([
  ['a text', 'Sign in to the hotel’s network'],
  ['a text in place of the record', {follows: 'none'}],
])('%s is no answer', (_fault, answer) => {
  expect(() => validateData(follows, answer)).toThrow('answered')
})

test.each([
  ['in their order', questions],
  ['in the opposite order', questions.toReversed()],
])('answers that arrive %s leave each other whole', (_title, order) => {
  const store = createResponseCache()
  for (const {document, answer} of order) store.write(document, variables, answer)
  for (const {document, answer} of order) if (document.kind === 'query') expect(store.read(document, variables), document.name).toEqual(answer)
})
