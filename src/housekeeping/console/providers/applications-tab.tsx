import {
  Button,
  type Column,
  Composed,
  Field,
  FormDialog,
  Inline,
  Lightbox,
  Line,
  Table,
  useOpened,
  useWholeList,
} from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'
import { fmtDate } from '@/core/format/format'
import type { Loadable } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { type Review, type Supply, submitReview } from './provider-requests'
import { applicationStatus } from './provider-rules'
import type { HousekeepingProviderApplication as Application } from './provider-types'

const COLUMNS: Column<Application>[] = [
  { title: '公司', width: 200, cell: (one) => <Line strong>{one.company_name}</Line> },
  {
    title: '状态',
    width: 240,
    cell: ({ status, provider_code }) => (
      <Inline>
        <StatusPill status={applicationStatus(status)} />
        {status === 'approved' && provider_code ? (
          <Tag text={`服务商 ID ${provider_code}`} tone="info" />
        ) : null}
      </Inline>
    ),
  },
  {
    title: '申请资料',
    width: 320,
    main: true,
    cell: ({ contact_name, contact_phone, created_at, intro, status, review_note }) => (
      <>
        <Line>
          <Composed
            parts={[
              `联系人：${contact_name || '-'}`,
              `电话：${contact_phone || '-'}`,
              `提交于 ${fmtDate(created_at)}`,
            ]}
          />
        </Line>
        {intro ? <Line quiet lines={2}>{`简介：${intro}`}</Line> : null}
        {status === 'rejected' && review_note ? (
          <Line quiet tone="danger">{`驳回原因：${review_note}`}</Line>
        ) : null}
      </>
    ),
  },
]

export function ApplicationsTab({ query, canEdit }: { query: Loadable<Supply>; canEdit: boolean }) {
  const list = useWholeList(query, ({ applications }) => applications)
  const review = useOpened<Application>()
  const licence = useOpened<string>()
  return (
    <>
      <Table
        label="入驻申请"
        list={list}
        columns={COLUMNS}
        empty="暂无入驻申请"
        actionsWidth={168}
        actions={(one) => [
          !!one.license_image && {
            label: '查看营业执照',
            onPress: () => licence.open(one.license_image ?? ''),
          },
          canEdit && one.status === 'pending' && { label: '审核', onPress: () => review.open(one) },
        ]}
      />
      {review.item && (
        <ReviewDialog application={review.item} onLicence={licence.open} onClose={review.close} />
      )}
      {licence.item ? (
        <Lightbox
          title="营业执照"
          uris={[licence.item]}
          closesAnywhere="点击任意处关闭"
          onClose={licence.close}
        />
      ) : null}
    </>
  )
}

type ReviewProps = {
  application: Application
  onLicence: (address: string) => void
  onClose: () => void
}

function ReviewDialog({ application, onLicence, onClose }: ReviewProps) {
  const { id, company_name, contact_name, contact_phone, license_image } = application
  const form = useForm({ note: '' })
  const send = useAction((review: Review) => submitReview(id, review), {
    done: ({ provider }, { action }) =>
      action === 'reject'
        ? '已驳回并记录原因'
        : provider?.code && `已通过，分配服务商 ID：${provider.code}`,
    failed: { title: '审核失败', otherwise: '请稍后重试' },
    onDone: onClose,
  })
  const decide = (action: Review['action']) => ({
    busy: send.isBusy,
    busyLabel: '处理中…',
    onPress() {
      const note = form.latest().note.trim()
      if (action === 'reject' && !note) inDialog('驳回时请填写驳回原因')
      else void send.run({ action, note })
    },
  })
  return (
    <FormDialog
      title="审核入驻申请"
      form={form}
      actions={[
        { label: '驳回', kind: 'destructive', ...decide('reject') },
        { label: '通过并分配 ID', kind: 'primary', ...decide('approve') },
      ]}
      onClose={onClose}
    >
      <Line strong>
        <Composed parts={[company_name, contact_name, contact_phone]} />
      </Line>
      <Line quiet>通过后将自动创建服务商并分配服务商 ID（FWS 编码）；驳回需填写原因</Line>
      {license_image ? (
        <Inline>
          <Button label="查看营业执照原件" icon="image" onPress={() => onLicence(license_image)} />
        </Inline>
      ) : null}
      <Field
        multiline
        label="审核备注"
        placeholder="审核备注（驳回时必填，如：执照经营范围不符）"
        {...form.text('note')}
      />
    </FormDialog>
  )
}
