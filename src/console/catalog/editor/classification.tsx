import { use, useState } from 'react'
import { asChoices, ChoiceField, FormRow, Labelled, Loaded, SelectBox } from '@/console/kit'
import { allOf } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { CONSULT_BLOCK, HOUSEKEEPING_BLOCK } from '@/domain/catalog/biz-blocks'
import { BIZ_BLOCKS } from '../biz-blocks'
import type { ItemRow, ItemTemplate } from '../catalog-types'
import { hkSubcategories } from '../housekeeping/housekeeping-requests'
import { PricingContext } from '../price-field'
import { itemTemplates } from './editor-requests'
import {
  applyCustomItem,
  applyTemplate,
  CUSTOM_ITEM,
  changeBizBlock,
  changeSubType,
  type ItemFormProps,
  templateOf,
  templatesOfBlock,
} from './item-form'

const BLOCKS = BIZ_BLOCKS.map(({ key, name, desc }) => ({ key, label: name, note: desc }))
const CARE_BLOCKS = BLOCKS.filter(({ key }) => key !== HOUSEKEEPING_BLOCK)
const ZONE_BLOCKS = BLOCKS.filter(({ key }) => key === HOUSEKEEPING_BLOCK).map((block) => ({
  ...block,
  note: `${block.note}（家属端家政专区按 9 区块展示）`,
}))

type Props = ItemFormProps & { item?: ItemRow }

/** Block, sub-type and template: each narrows the choice of the next. */
export function Classification({ form, item }: Props) {
  const { bizBlock } = form.values
  const isZone = bizBlock === HOUSEKEEPING_BLOCK
  const templates = useScreenQuery(itemTemplates)
  const subcategories = useScreenQuery({ ...hkSubcategories, enabled: isZone })
  const block = { value: bizBlock, onChange: (key: number) => form.set(changeBizBlock(key)) }

  const subTypes = isZone
    ? subcategories.data?.filter(({ status }) => status !== 'off').map(({ name }) => name)
    : templatesOfBlock(templates.data ?? [], bizBlock).map(({ subType }) => subType)
  return (
    <>
      <Labelled label="归类（必选，自动归入对应分类）">
        <ChoiceField label="养老护理服务" choices={CARE_BLOCKS} {...block} />
        <ChoiceField label="家政服务专区" choices={ZONE_BLOCKS} {...block} />
      </Labelled>
      <Loaded query={allOf({ templates, ...(isZone && { subcategories }) })}>
        {(loaded) => (
          <TemplateChoice
            form={form}
            item={item}
            templates={loaded.templates}
            subTypes={[...new Set(subTypes)]}
          />
        )}
      </Loaded>
    </>
  )
}

type ChoiceProps = Props & { templates: ItemTemplate[]; subTypes: string[] }

function TemplateChoice({ form, item, templates, subTypes }: ChoiceProps) {
  const { bizBlock, subType, template = templateOf(item, templates) } = form.values
  const mayPrice = use(PricingContext)
  const [openCount, setOpenCount] = useState(0)
  const options = templatesOfBlock(templates, bizBlock).filter((one) => one.subType === subType)

  function chooseSubType(chosen: string) {
    form.set(changeSubType(form.values, chosen))
    setOpenCount(openCount + 1)
  }
  function chooseTemplate(name: string) {
    const chosen = options.find((one) => one.name === name)
    const { price, ...filled } = chosen
      ? applyTemplate(form.values, chosen)
      : applyCustomItem(form.values)
    form.set(mayPrice ? { price, ...filled } : filled)
  }

  return (
    <FormRow>
      <Labelled label="业务细分（选填 · 标准化项目归类，用于模板填充）">
        <SelectBox
          label="业务细分"
          placeholder="请选择业务细分"
          empty="该区块暂无细分项目库"
          choices={asChoices(subTypes)}
          value={subType}
          shown={subType}
          onChange={chooseSubType}
        />
      </Labelled>
      <Labelled label="服务项目选择（选择细分后可选，选中自动填充下方字段）">
        <SelectBox
          label="服务项目"
          placeholder="请选择标准化服务项目"
          disabled={!subType}
          openCount={openCount}
          choices={[
            ...options.map((one) => ({
              key: one.name,
              label: one.name,
              note: bizBlock === CONSULT_BLOCK ? undefined : guideOf(one),
            })),
            { key: CUSTOM_ITEM, label: '自定义服务（清空字段手动录入）' },
          ]}
          value={template}
          shown={template === CUSTOM_ITEM ? '+ 自定义服务（手动录入）' : template}
          onChange={chooseTemplate}
        />
      </Labelled>
    </FormRow>
  )
}

const guideOf = ({ price, durationMin, certTypes }: ItemTemplate) =>
  [`指导价 ¥${price}`, `${durationMin || 60}分钟`, certTypes?.join('、')]
    .filter(Boolean)
    .join(' · ')
