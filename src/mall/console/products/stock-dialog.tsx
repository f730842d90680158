import {
  FormDialog,
  FormRow,
  isWholeBetween,
  Line,
  NumberField,
  parseNumber,
  useEditedRow,
} from '@/console/kit'
import { type FormErrors, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { allProducts, saveStock } from '../mall-requests'
import type { AdminMallProduct } from '../mall-types'

/** What is typed for each size, by its id. */
type Pieces = Record<string, string>

const piecesOf = ({ skus = [] }: AdminMallProduct): Pieces =>
  Object.fromEntries(skus.map(({ id, stock }) => [id, String(stock ?? '')]))

const piecesErrors = (pieces: Pieces): FormErrors<Pieces> =>
  Object.fromEntries(
    Object.entries(pieces).map(([id, typed]) => [
      id,
      isWholeBetween(typed, 0, Infinity) ? undefined : '库存需为 ≥0 的整数',
    ]),
  )

type Props = { product: AdminMallProduct; onClose: () => void }

/** Changes how many pieces there are of each size, and nothing else. */
export function StockDialog({ product: listed, onClose }: Props) {
  const stored = useEditedRow(allProducts, listed.id)
  const product = stored.data ?? listed
  const form = useForm(piecesOf(product), piecesErrors)
  const save = useAction(
    (pieces: Pieces) =>
      saveStock(
        product.id,
        Object.entries(pieces).map(([id, typed]) => ({
          id: Number(id),
          stock: parseNumber(typed),
          stockRead: parseNumber(form.start[id] ?? ''),
        })),
      ),
    { done: '库存已更新', failed: '保存失败', onDone: onClose },
  )
  return (
    <FormDialog
      title="修改库存"
      form={form}
      query={stored}
      submit={{ label: '保存', busy: save.isBusy, onPress: () => form.submit(save.run) }}
      onClose={onClose}
    >
      <Line strong>{product.name}</Line>
      <FormRow columns={2}>
        {product.skus?.map(({ id, spec_name }) => (
          <NumberField key={id} label={spec_name ?? ''} suffix="件" {...form.text(String(id))} />
        ))}
      </FormRow>
      <Line quiet>按现在的件数填写。打开本窗口后售出的件数，保存时会自动扣除。</Line>
    </FormDialog>
  )
}
