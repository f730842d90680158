import { Dialog, Line, VideoPlayer } from '@/console/kit'
import { SmartImage } from '@/core/ui/smart-image'
import type { StudyResource } from './resource-types'

export function ResourcePreview(props: { resource: StudyResource; onClose: () => void }) {
  const { title, type, transcoded_url, file_url, cover_url, images = [], content } = props.resource
  return (
    <Dialog title={title} size="medium" onClose={props.onClose}>
      {type === 'video' ? (
        <VideoPlayer
          uri={transcoded_url ?? file_url ?? undefined}
          poster={cover_url ?? undefined}
          missing="视频无法播放"
          width={590}
          height={332}
        />
      ) : (
        <>
          {images.map((uri, at) => (
            <SmartImage
              key={at}
              uri={uri}
              label={`配图 ${at + 1}`}
              contentFit="contain"
              className="aspect-video w-full"
            />
          ))}
          {content ? <Line>{content}</Line> : null}
        </>
      )}
    </Dialog>
  )
}
