export type MaterialKind = 'video' | 'image' | 'file'

/** A file that an editor has picked. What the picker does not tell is missing. */
export type Material = {
  uri: string
  fileName?: string
  mimeType?: string
  /** In bytes. */
  fileSize?: number
  /** The length of a film. */
  seconds?: number
}

/** The lower-cased ending of a file's name or address, without its dot; "" when it has none. */
export function extOf(name: string) {
  const [path = ''] = name.split(/[?#]/, 1)
  return /\.([a-z0-9]{1,8})$/i.exec(path)?.[1]?.toLowerCase() ?? ''
}

/** The name under which a picture is sent. A browser's own address of a file has no ending. */
export const pictureName = (prefix: string, { fileName = '', uri }: Material) =>
  `${prefix}_${Date.now()}.${extOf(uri) || extOf(fileName) || 'jpg'}`
