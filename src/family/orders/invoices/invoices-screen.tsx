import { useState } from 'react'
import { ScrollView } from 'react-native'
import { useForm } from '@/core/form/use-form'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { IconButton } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { KindIcon } from '@/core/ui/record-kind'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Row } from '@/core/ui/row'
import { Screen } from '@/core/ui/screen'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'
import type { InvoiceHeader } from '@/domain/orders/invoice-header'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { headerErrors, InvoiceForm, NEW_HEADER } from './invoice-form'
import { INVOICE_KINDS } from './invoice-kinds'
import { addInvoiceHeader, deleteInvoiceHeader, familyInvoiceHeaders } from './invoice-requests'

/** The names under which the family's invoices are made out. */
export function FamilyInvoicesScreen() {
  const { ready } = useRequireAuth('family')
  const query = useScreenQuery({ ...familyInvoiceHeaders, enabled: ready })
  const pull = usePull(query)
  const [isAdding, setAdding] = useState(false)
  const form = useForm(NEW_HEADER, headerErrors)
  const save = useAction(addInvoiceHeader, {
    failed: '保存失败',
    onDone() {
      setAdding(false)
      form.set({ title: '', taxNo: '' })
    },
  })
  const remove = useAction(deleteInvoiceHeader, {
    confirm: { title: '删除抬头', text: '确认删除该发票抬头？', yes: '删除', danger: true },
    failed: '操作失败',
  })

  if (!ready) return <Screen />
  return (
    <Screen>
      <PageHeader
        title="发票抬头管理"
        action={{ label: '+ 新增', onPress: () => setAdding(true) }}
      />
      <ScrollView
        contentContainerClassName="gap-3 px-4 pt-2 pb-8"
        refreshControl={<RefreshControl {...pull} />}
      >
        <QueryView query={query} loading={<SkeletonCards />}>
          {(headers) =>
            headers.length === 0 ? (
              <EmptyView icon="file-invoice" text="暂无发票抬头，点击右上角新增" />
            ) : (
              headers.map((header) => (
                <HeaderCard
                  key={header.id}
                  header={header}
                  onDelete={() => remove.run(header.id)}
                />
              ))
            )
          }
        </QueryView>
      </ScrollView>
      {isAdding ? (
        <InvoiceForm
          form={form}
          isSaving={save.isBusy}
          onSave={save.run}
          onClose={() => setAdding(false)}
        />
      ) : null}
    </Screen>
  )
}

function HeaderCard({ header, onDelete }: { header: InvoiceHeader; onDelete: () => void }) {
  const isCompany = header.type === 'company'
  const kind = INVOICE_KINDS[isCompany ? 'company' : 'personal']
  return (
    <Card flush>
      <Row
        start={<KindIcon kind={kind} />}
        title={header.title}
        text={isCompany ? `${kind.label} ｜ 税号 ${header.tax_no}` : kind.label}
        end={
          <IconButton
            icon="trash-can"
            label={`删除${header.title}`}
            tone="muted"
            onPress={onDelete}
          />
        }
      />
    </Card>
  )
}
