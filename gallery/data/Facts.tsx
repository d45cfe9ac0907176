import type {ReactNode} from 'react'

export const Chapter = ({title, children}: {title: string; children: ReactNode}) => (
  <section aria-label={title}>
    <h2>{title}</h2>
    {children}
  </section>
)

/** Names and values, and buttons under them. */
export const Facts = ({title, facts, children}: {title: string; facts: Record<string, unknown>; children?: ReactNode}) => (
  <Chapter title={title}>
    <table>
      <tbody>
        {Object.entries(facts).map(([name, value]) => (
          <tr key={name}>
            <th scope="row">{name}</th>
            <td>{typeof value === 'string' ? value : JSON.stringify(value)}</td>
          </tr>
        ))}
      </tbody>
    </table>
    {children}
  </Chapter>
)

export const Button = ({name, onPress}: {name: string; onPress(): void}) => <input type="button" value={name} onClick={onPress} />
