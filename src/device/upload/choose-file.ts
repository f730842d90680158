type Options = {
  /** Phones open their camera app. */
  fromCamera?: boolean
}

/** In browsers: the one file that the user hands over. They open the choice only within a tap. */
export const chooseFile = (types: string, { fromCamera = false }: Options = {}) =>
  new Promise<File | null>((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = types
    if (fromCamera) input.setAttribute('capture', 'environment')
    input.oncancel = () => resolve(null)
    input.onchange = () => resolve(input.files?.[0] ?? null)
    input.click()
  })
