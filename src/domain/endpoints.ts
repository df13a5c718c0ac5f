import type { Answers } from './answers'

/** "order.pay": its group and its key, under which its handler stands in `service/endpoints/`. */
export type EndpointName = keyof Answers & string

type GroupOf<Name> = Name extends `${infer Group}.${string}` ? Group : never
type KeyOf<Name, G extends string> = Name extends `${G}.${infer Key}` ? Key : never

export type Group = GroupOf<EndpointName>
export type Key<G extends Group> = KeyOf<EndpointName, G>

export { newRootGroups } from './new-root-groups'
