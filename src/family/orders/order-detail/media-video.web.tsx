export function MediaVideo({ url, label }: { url: string; label: string }) {
  return (
    // biome-ignore lint/a11y/useMediaCaption: a caregiver's own film of a visit has none.
    <video
      src={url}
      controls
      playsInline
      preload="metadata"
      aria-label={label}
      style={{ width: '100%', height: '100%', objectFit: 'cover', borderRadius: 12 }}
    />
  )
}
