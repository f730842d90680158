import { useEffect, useState } from 'react'
import { View } from 'react-native'
import { VideoPlayerView } from '@/content/player/video-player-view'
import { freshAddress } from '@/core/api/sign-anew'
import { EmptyState, Loading } from './states'

type Props = {
  /** The address, signed anew before it plays: the list that gave it may be hours old. */
  uri: string | undefined
  /** Stands in the frame when there is nothing to play. */
  missing: string
  poster?: string
  width: number
  height: number
}

/** A stored video, fitted whole, with the platform's own controls. It starts by itself. */
export function VideoPlayer({ uri, missing, poster, width, height }: Props) {
  const [address, setAddress] = useState<string>()
  const [hasFailed, setFailed] = useState(false)
  useEffect(() => {
    if (!uri || hasFailed) return
    let isShown = true
    void freshAddress(uri).then((fresh) => isShown && setAddress(fresh))
    return () => {
      isShown = false
      setAddress(undefined)
    }
  }, [uri, hasFailed])

  return (
    <View
      className="justify-center self-center overflow-hidden rounded-md bg-muted-soft"
      style={{ width, height }}
    >
      {!uri || hasFailed ? (
        <EmptyState
          icon="video"
          title={missing}
          actions={[hasFailed && { label: '重试', onPress: () => setFailed(false) }]}
        />
      ) : address ? (
        <VideoPlayerView
          uri={address}
          coverUri={poster}
          shouldPlay
          onError={() => setFailed(true)}
        />
      ) : (
        <Loading />
      )}
    </View>
  )
}
