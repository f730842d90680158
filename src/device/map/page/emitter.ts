/** Tells its listeners of events, as the objects of the map service do. */
export class Emitter<Events extends object> {
  private readonly listeners: { name: keyof Events; hear: (event: never) => void }[] = []

  on<Name extends keyof Events>(name: Name, hear: (event: Events[Name]) => void) {
    this.listeners.push({ name, hear })
    return this
  }

  emit<Name extends keyof Events>(name: Name, event: Events[Name]) {
    for (const listener of this.listeners) if (listener.name === name) listener.hear(event as never)
  }
}
