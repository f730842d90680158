interface Status {
  isLoaded: boolean
  playing: boolean
  currentTime: number
  duration: number
  didJustFinish: boolean
  error: string | null
}

type Listener = (status: Status) => void

/** The players that the app has opened and not removed, the newest last. */
export const players: Player[] = []

/** A player of the phone, which makes no sound and goes on only when told. */
class Player implements Status {
  isLoaded = false
  playing = false
  currentTime = 0
  duration = 0
  didJustFinish = false
  error: string | null = null
  private readonly listeners = new Set<Listener>()

  constructor(readonly source: { uri: string }) {
    players.push(this)
    // An address that ends in "broken" cannot be played.
    const isBroken = source.uri.endsWith('broken')
    const loaded = isBroken ? { error: 'No such file' } : { isLoaded: true, duration: 10 }
    setTimeout(() => this.change(loaded), 0)
  }

  change(changes: Partial<Status>) {
    Object.assign(this, changes)
    for (const listener of [...this.listeners]) listener(this)
  }

  addListener(_event: string, listener: Listener) {
    this.listeners.add(listener)
    return { remove: () => this.listeners.delete(listener) }
  }

  play = () => setTimeout(() => this.change({ playing: true }), 0)
  pause = () => this.change({ playing: false })
  remove = () => {
    this.listeners.clear()
    players.splice(players.indexOf(this), 1)
  }
}

export const phoneAudio = {
  setAudioModeAsync: async () => {},
  createAudioPlayer: (source: { uri: string }) => new Player(source),
}
