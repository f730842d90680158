import { memo } from 'react'
import { View } from 'react-native'
import { Button, Control, Line } from '@/console/kit'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { fmtDuration } from '../../courses/video-course'
import { bytesToSize, type CourseItem, VIDEO_EXTENSIONS_LABEL } from './course-item'
import type { Materials } from './use-materials'

/** The slots of the main video and the clips after it. */
export function VideoSlot({ items, materials }: { items: CourseItem[]; materials: Materials }) {
  const videos = items.filter(({ kind }) => kind === 'video')
  const isEmpty = videos.length === 0
  const label = isEmpty ? '+ 上传视频（可选）' : '+ 添加视频'
  const advice = isEmpty ? '建议 1080p 横屏' : '第一个视频为主视频'
  return (
    <View className="gap-2">
      {videos.map((video, at) => (
        <VideoRow key={video.uploadId} video={video} number={at + 1} materials={materials} />
      ))}
      <Control
        label={label}
        onPress={() => materials.addItem('video')}
        className={`items-center gap-1 rounded-md border border-dashed border-edge px-4 hover:border-brand hover:bg-brand-soft ${
          isEmpty ? 'py-6' : 'py-2'
        }`}
      >
        {isEmpty ? <Icon name="video" tone="brand" size={22} /> : null}
        <Text className="text-caption font-medium text-brand">{label}</Text>
        <Text className="text-small text-muted">
          {`支持 ${VIDEO_EXTENSIONS_LABEL}，≤ 2GB，${advice}`}
        </Text>
      </Control>
    </View>
  )
}

function videoFacts(video: CourseItem, isMain: boolean) {
  const { size_bytes, duration_sec, uploading, progress = 0 } = video
  const sent = bytesToSize(Math.round((size_bytes * progress) / 100))
  const upload = isMain ? `${sent} / ${bytesToSize(size_bytes)}（${progress}%）` : `${progress}%`
  return [bytesToSize(size_bytes), fmtDuration(duration_sec), uploading && `上传中 ${upload}`]
    .filter(Boolean)
    .join(' · ')
}

type RowProps = { video: CourseItem; number: number; materials: Materials }

const VideoRow = memo(function VideoRow({ video, number, materials }: RowProps) {
  const isMain = number === 1
  const name = isMain ? '主视频' : `视频 ${number}`
  return (
    <View
      role="group"
      aria-label={name}
      className="flex-row items-center gap-3 rounded-md border border-line p-3"
    >
      <View
        className={`items-center justify-center rounded-md bg-black ${isMain ? 'h-14.5 w-22.5' : 'h-10 w-14'}`}
      >
        <Icon name="play" color={palette.white} size={isMain ? 18 : 13} />
      </View>
      <View className="flex-1 gap-0.5">
        <Line quiet tone="brand">
          {name}
        </Line>
        <Line strong lines={1}>
          {video.title || (isMain ? '主视频' : `短视频 ${number}`)}
        </Line>
        <Line quiet>{videoFacts(video, isMain)}</Line>
        {isMain && video.uploading ? (
          <View
            role="progressbar"
            aria-label="上传进度"
            aria-valuenow={video.progress}
            className="h-1 overflow-hidden rounded-full bg-line"
          >
            <View className="h-1 bg-brand" style={{ width: `${video.progress ?? 0}%` }} />
          </View>
        ) : null}
        {video.replaced ? (
          <Line quiet>{`上传完成前保留原视频「${video.replaced.title}」`}</Line>
        ) : null}
      </View>
      {video.uploading ? (
        <Button
          label={isMain ? '取消上传' : '取消'}
          onPress={() => materials.cancelItemUpload(video)}
        />
      ) : (
        <View className="flex-row">
          {isMain ? (
            <Button kind="text" label="更换视频" onPress={() => materials.replaceVideo(video)} />
          ) : null}
          <Button kind="danger" label="删除" onPress={() => materials.removeItem(video)} />
        </View>
      )}
    </View>
  )
})
