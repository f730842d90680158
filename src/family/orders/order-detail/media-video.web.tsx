import { useFilm } from './use-film'

export function MediaVideo({ url, label }: { url: string; label: string }) {
  const { src, autoPlay, onBreak } = useFilm(url)
  return (
    // biome-ignore lint/a11y/useMediaCaption: a caregiver's own film of a visit has none.
    <video
      src={src}
      autoPlay={autoPlay}
      onError={({ currentTarget: { currentTime, paused } }) =>
        void onBreak({ seconds: currentTime, wasPlaying: !paused })
      }
      controls
      playsInline
      preload="metadata"
      aria-label={label}
      style={{ width: '100%', height: '100%', objectFit: 'cover', borderRadius: 12 }}
    />
  )
}
