import { Lightbox, Line } from '@/console/kit'
import type { Material } from './review-rules'

export type OpenedMaterials = { materials: Material[]; start: number }

type Props = OpenedMaterials & { onClose: () => void }

export function MaterialsLightbox({ materials, start, onClose }: Props) {
  return (
    <Lightbox
      forReading
      title="审核材料"
      uris={materials.map(({ url }) => url)}
      start={Math.min(Math.max(0, start), materials.length - 1)}
      caption={(at) => (
        <>
          <Line strong>{materials[at]?.label}</Line>
          {materials[at]?.meta ? <Line>{materials[at].meta}</Line> : null}
          <Line quiet>审核专用 · 图片来自平台存储 · 可左右切换本护工全部材料</Line>
        </>
      )}
      onClose={onClose}
    />
  )
}
