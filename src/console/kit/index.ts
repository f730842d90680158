// The console kit. Other folders take it from here: `import { … } from '@/console/kit'`.
export { type Action, Button, IconButton } from './button'
export { Control } from './control'
export { Dialog, FormDialog } from './dialog'
export { Field, Input, MoneyField } from './field'
export { Notice } from './notice'
export { ConsolePage } from './page'
export { type Point, Popover, PopoverEntry } from './popover'
export { EmptyState, Loaded, Loading } from './states'
