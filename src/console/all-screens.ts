// Every console screen, loaded as one script by `consoleScreen`: one line for each area.

export * from './catalog/screens'
export * from './orders/screens'
export * from './shell/screens'
