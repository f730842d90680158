import { Component, type Context, createElement, type ReactNode, use } from 'react'
import { ScrollView } from 'react-native'

type Fiber = { type: unknown; return: Fiber | null }
type AnyContext = Context<unknown>
type Carry = (children: ReactNode) => ReactNode

/**
 * Hands `children` a function that wraps content in every context of this place up to `root`, so
 * that it reads the same route, login or theme when it is drawn elsewhere. React lists the contexts
 * of a place only in its inner tree; their values are read, and followed, the ordinary way.
 */
export class CarriedContext extends Component<{
  root: unknown
  children: (carry: Carry) => ReactNode
}> {
  contexts: AnyContext[] | undefined

  render() {
    this.contexts ??= contextsBetween(
      (this as unknown as { _reactInternals: Fiber })._reactInternals,
      this.props.root,
    )
    return <Reader contexts={this.contexts}>{this.props.children}</Reader>
  }
}

function Reader(props: { contexts: AnyContext[]; children: (carry: Carry) => ReactNode }) {
  const values: [AnyContext, unknown][] = []
  for (const context of props.contexts) values.push([context, use(context)])
  return props.children((content) =>
    values
      .filter(([context, value]) => !isListContext(context, value))
      .reduce((inner, [context, value]) => createElement(context, { value }, inner), content),
  )
}

const CONTEXT = Symbol.for('react.context')

function contextsBetween(place: Fiber, root: unknown) {
  const found = new Set<AnyContext>()
  for (let fiber: Fiber | null = place; fiber && fiber.type !== root; fiber = fiber.return) {
    if ((fiber.type as AnyContext | null)?.$$typeof === CONTEXT) found.add(fiber.type as AnyContext)
  }
  return [...found]
}

/**
 * Whether a context is a list's. A list in an overlay scrolls by itself, also when the overlay is
 * written inside a list.
 */
function isListContext(context: AnyContext, value: unknown) {
  return (
    context === (ScrollView as { Context?: AnyContext }).Context ||
    (typeof value === 'object' && value !== null && 'getOutermostParentListRef' in value)
  )
}
