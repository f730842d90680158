import { useImperativeHandle, useRef, useState } from 'react'
import { type GestureResponderEvent, View } from 'react-native'
import Svg, { Path } from 'react-native-svg'
import { INK, PNG_URL, SignatureFrame, type SignaturePadProps } from './signature-frame'

/** A phone that has not drawn the picture by then never will. */
const PATIENCE_MS = 5000

/** Takes handwriting. */
export function SignaturePad({ ref, onInkChange }: SignaturePadProps) {
  // Only the last stroke grows: those before it are not drawn again with each move.
  const [strokes, setStrokes] = useState<string[]>([])
  const drawing = useRef<Svg>(null)

  useImperativeHandle(ref, () => ({
    clear() {
      setStrokes([])
      onInkChange?.(false)
    },
    toDataURL: async () => (strokes.length > 0 ? pictureOf(drawing.current) : null),
  }))

  const begin = ({ nativeEvent: { locationX: x, locationY: y } }: GestureResponderEvent) => {
    // A line of no length would leave nothing where the pen has only touched the pad.
    setStrokes((old) => [...old, `M${x} ${y}l0.1 0`])
    onInkChange?.(true)
  }
  const goOn = ({ nativeEvent: { locationX: x, locationY: y } }: GestureResponderEvent) =>
    setStrokes((old) => [...old.slice(0, -1), `${old.at(-1)}L${x} ${y}`])

  return (
    <SignatureFrame
      isEmpty={strokes.length === 0}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      // Else the page scrolls away under the pen.
      onResponderTerminationRequest={() => false}
      onResponderGrant={(event) => {
        begin(event)
        return true
      }}
      onResponderMove={goOn}
    >
      <View className="pointer-events-none absolute inset-0">
        <Svg ref={drawing} width="100%" height="100%">
          {strokes.map((stroke, at) => (
            <Path
              key={at}
              d={stroke}
              fill="none"
              stroke={INK.color}
              strokeWidth={INK.width}
              strokeLinecap="round"
              strokeLinejoin="round"
            />
          ))}
        </Svg>
      </View>
    </SignatureFrame>
  )
}

function pictureOf(drawing: Svg | null) {
  return new Promise<string | null>((resolve) => {
    const timer = setTimeout(() => resolve(null), PATIENCE_MS)
    const settle = (png?: string) => {
      clearTimeout(timer)
      resolve(png ? PNG_URL + png.replace(PNG_URL, '').replace(/\s/g, '') : null)
    }
    try {
      drawing?.toDataURL(settle)
    } catch {
      settle()
    }
  })
}
