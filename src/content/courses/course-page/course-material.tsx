import type { ReactNode } from 'react'
import { View } from 'react-native'
import { dotted } from '@/core/format/format'
import { openExternal } from '@/core/shell/open-external'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import type { CourseMedia } from '../course-requests'
import { FILE_SIGNS, fileKindOf, fmtDuration } from '../video-course'
import { fmtSize, videoTitle } from './course-rules'

export const CourseSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <View className="gap-2.5">
    <Text role="heading" className="text-lead font-bold">
      {title}
    </Text>
    {children}
  </View>
)

type ListProps = { videos: CourseMedia[]; currentId?: number; onChoose: (id: number) => void }

export function VideoList({ videos, currentId, onChoose }: ListProps) {
  return (
    <CourseSection title="课程视频">
      {videos.map((video, at) => {
        const isCurrent = video.id === currentId
        const facts = dotted(fmtSize(video.size_bytes), fmtDuration(video.duration_sec))
        const tone = isCurrent ? 'brand' : 'muted'
        return (
          <Press
            key={video.id}
            role="radio"
            aria-checked={isCurrent}
            label={videoTitle(video, at)}
            onPress={() => onChoose(video.id)}
            className={`flex-row items-center gap-3 rounded-xl border px-3 py-2.5 ${
              isCurrent ? 'border-brand bg-brand-soft' : 'border-line'
            }`}
          >
            <Icon name="circle-play" tone={tone} size={22} />
            <View className="flex-1">
              <Text numberOfLines={2} className="font-semibold">
                {videoTitle(video, at)}
              </Text>
              {facts ? <Text className="text-caption text-muted">{facts}</Text> : null}
            </View>
            <Icon name={isCurrent ? 'volume-high' : 'chevron-right'} tone={tone} size={14} />
          </Press>
        )
      })}
    </CourseSection>
  )
}

function open({ file_url }: CourseMedia) {
  if (!file_url) return safeToast('info', '附件暂不可用')
  void openExternal(file_url, { onFail: () => safeToast('error', '附件打开失败，请重试') })
}

type Props = { items: CourseMedia[]; onLocked: () => void }

export function CourseImages({ items, onLocked }: Props) {
  const images = items.filter(({ kind }) => kind === 'image')
  if (images.length === 0) return null
  return (
    <CourseSection title="课程图片">
      {images.map((image) => (
        <Press
          key={image.id}
          label={image.unlocked ? image.title || '课程图片' : '付费可见'}
          onPress={() => (image.unlocked ? open(image) : onLocked())}
          className="gap-1.5"
        >
          {image.unlocked && image.file_url ? (
            <SmartImage uri={image.file_url} className="aspect-video rounded-xl" />
          ) : (
            <View className="aspect-video items-center justify-center gap-2 rounded-xl bg-muted-soft">
              <Icon name="lock" tone="muted" size={22} />
              <Text className="text-muted">付费可见</Text>
            </View>
          )}
          {image.unlocked && image.title ? (
            <Text className="text-caption text-muted">{image.title}</Text>
          ) : null}
        </Press>
      ))}
    </CourseSection>
  )
}

export function Attachments({ items, onLocked }: Props) {
  const files = items.filter(({ kind }) => kind === 'file')
  if (files.length === 0) return null
  return (
    <CourseSection title="课件附件">
      {files.map((file) => (
        <View
          key={file.id}
          className="flex-row items-center gap-3 rounded-xl border border-line py-2.5 pr-2 pl-3"
        >
          <Icon {...FILE_SIGNS[fileKindOf(file)]} size={24} />
          <View className="flex-1">
            <Text numberOfLines={2} className="font-semibold">
              {file.title || file.file_name || '课件'}
            </Text>
            <Text className="text-small text-muted">
              {dotted(
                fmtSize(file.size_bytes),
                file.unlocked ? '可直接预览 / 下载' : '付费后可下载预览',
              )}
            </Text>
          </View>
          {file.unlocked ? (
            <View className="flex-row">
              <Button small kind="plain" label="预览" onPress={() => open(file)} />
              <Button small kind="plain" label="下载" onPress={() => open(file)} />
            </View>
          ) : (
            <Button small kind="soft" label="解锁" onPress={onLocked} />
          )}
        </View>
      ))}
    </CourseSection>
  )
}
