import type {ComponentProps} from 'react'
import {Field} from './Field'

type TextInputProps = Omit<ComponentProps<typeof Field>, 'children' | 'errorStyle' | 'secureTextEntry'>

export const TextInput = (field: TextInputProps) => <Field {...field} />
