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
  playbackRate = 1
  setPlaybackRate = (rate: number) => Object.assign(this, { playbackRate: rate })
  seekTo = async (currentTime: number) => this.change({ currentTime })
  pause = () => this.change({ playing: false })
  remove = () => {
    this.listeners.clear()
    players.splice(players.indexOf(this), 1)
  }
}

/** The recorders that run now, and whether the user lets them. */
export const microphone = { isAllowed: true, recorders: [] as Recorder[] }

let takes = 0

/** Makes a file of the phone. Only tests that record need a folder for files. */
const phoneFile = (name: string, content: string): string =>
  require('./phone-files').phoneFile(name, content)

/** A recorder of the phone. Its file holds what it was told to hear. */
class Recorder {
  private readonly name = `take-${++takes}.aac`
  private heard = ''
  uri = phoneFile(this.name, '')

  hear(words: string) {
    this.heard += words
    phoneFile(this.name, this.heard)
  }

  addListener = () => ({ remove() {} })
  prepareToRecordAsync = async () => {}
  record = () => microphone.recorders.push(this)
  stop = async () => {
    microphone.recorders = microphone.recorders.filter((one) => one !== this)
  }
  release = this.stop
}

export const phoneAudio = {
  // As on iOS, a mode without recording stops every recorder.
  async setAudioModeAsync({ allowsRecording = false }) {
    if (!allowsRecording) microphone.recorders = []
  },
  requestRecordingPermissionsAsync: async () => ({ granted: microphone.isAllowed }),
  AudioModule: { AudioRecorder: Recorder },
  createAudioPlayer: (source: { uri: string }) => new Player(source),
}
