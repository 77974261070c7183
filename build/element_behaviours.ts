import type { CompilerOptions } from 'vue/compiler-sfc'

type NodeTransform = NonNullable<CompilerOptions['nodeTransforms']>[number]
type ElementNode = Extract<Parameters<NodeTransform>[0], { type: 1 }>
type Prop = ElementNode['props'][number]
type Expression = Extract<Prop, { type: 7 }>['exp']

const COMPONENT = 1
const TEXT_TYPES = ['text', 'tel', 'email', 'number', 'password']
const DIRECTIVES: Record<string, string> = { a: 'safe-link', button: 'no-sticky-hover', img: 'fade-in' }

const isNamed = (name: string) => (prop: Prop) => prop.type === 6
  ? prop.name === name
  : prop.name === 'bind' && prop.arg?.type === 4 && prop.arg.content === name
const find = (node: ElementNode, name: string) => node.props.find(isNamed(name))

function take(node: ElementNode, name: string) {
  const prop = find(node, name)
  if (prop) node.props.splice(node.props.indexOf(prop), 1)
  return prop
}

/** Puts the attribute first: `loading="lazy"` must be set before `src`, or the browser already loads the picture. */
function addAttribute(node: ElementNode, name: string, content: string) {
  const { loc } = node
  node.props.unshift({ type: 6, name, nameLoc: loc, value: { type: 2, content, loc }, loc })
}

function addDirective(node: ElementNode, name: string, exp?: Expression) {
  node.props.push({ type: 7, name, exp, arg: undefined, modifiers: [], loc: node.loc })
}

function valueOf(prop: Prop): Expression {
  if (prop.type === 7) return prop.exp
  const { value, loc } = prop
  return { type: 4, content: value?.content ?? 'true', isStatic: !!value, constType: 3, loc }
}

/** Turns `mixpanel-event` and the attributes that go with it into one directive, which reports clicks. */
function trackClicks(node: ElementNode) {
  const event = take(node, 'mixpanel-event')
  const properties = take(node, 'mixpanel-properties')
  const appendInitials = take(node, 'append-initials')
  if (!event) return
  const children = ['{ name: ', valueOf(event)!]
  if (properties) children.push(', properties: ', valueOf(properties)!)
  if (appendInitials) children.push(', appendInitials: ', valueOf(appendInitials)!)
  addDirective(node, 'mixpanel-event', { type: 8, children: [...children, ' }'], loc: node.loc } as Expression)
}

function keepTextAsTyped(node: ElementNode) {
  const type = find(node, 'type')
  // A bound `type` only switches between kinds of text, such as "password" and "text", so it counts as text.
  const isText = type?.type === 7 || TEXT_TYPES.includes(type?.value?.content ?? '')
  if (isText && !find(node, 'autocorrect')) addAttribute(node, 'autocorrect', 'off')
}

/** Adds what every link, button, input and picture of the app does, such as lazy loading. */
export const elementBehaviours: NodeTransform = (node) => {
  if (node.type !== 1) return
  trackClicks(node)
  if (node.tagType === COMPONENT) return

  if (node.tag === 'input') keepTextAsTyped(node)
  if (node.tag === 'img') {
    const restricted = take(node, 'restrict-lazy')
    if (restricted && (restricted.type === 7 || restricted.value?.content)) return
    if (!find(node, 'loading')) addAttribute(node, 'loading', 'lazy')
  }
  const directive = DIRECTIVES[node.tag]
  if (directive) addDirective(node, directive)
}
