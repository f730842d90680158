import { useMutation } from '@tanstack/react-query'
import { useState } from 'react'
import { ScrollView } from 'react-native'
import { refusalText } from '@/core/api/api'
import { Alert, showAlert } from '@/core/dialogs/dialog-bus'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { IconButton } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { KindIcon } from '@/core/ui/record-kind'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Row } from '@/core/ui/row'
import { Screen } from '@/core/ui/screen'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import type { InvoiceHeader, InvoiceHeaderBody } from '../invoice-header'
import { InvoiceForm } from './invoice-form'
import { INVOICE_KINDS } from './invoice-kinds'
import { addInvoiceHeader, deleteInvoiceHeader, familyInvoiceHeaders } from './invoice-requests'

/** The names under which the family's invoices are made out. */
export function FamilyInvoicesScreen() {
  const { ready } = useRequireAuth('family')
  const query = useScreenQuery({ ...familyInvoiceHeaders, enabled: ready })
  const pull = usePull(query)
  const [isAdding, setAdding] = useState(false)
  const [draft, setDraft] = useState<InvoiceHeaderBody>({ type: 'personal', title: '', taxNo: '' })
  const save = useMutation({
    mutationFn: addInvoiceHeader,
    onSuccess: () => {
      setAdding(false)
      setDraft(({ type }) => ({ type, title: '', taxNo: '' }))
    },
    onError: (error) => void showAlert('保存失败', refusalText(error)),
  })
  const removal = useMutation({
    mutationFn: deleteInvoiceHeader,
    onError: () => void showAlert('操作失败', '请重试'),
  })
  const headers = query.data

  const handleDelete = (id: number) =>
    Alert.alert('删除抬头', '确认删除该发票抬头？', [
      { text: '取消', style: 'cancel' },
      { text: '删除', style: 'destructive', onPress: () => removal.mutate(id) },
    ])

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
        {headers ? null : <SkeletonCards />}
        {headers?.length === 0 ? (
          <EmptyView icon="file-invoice" text="暂无发票抬头，点击右上角新增" />
        ) : null}
        {headers?.map((header) => (
          <HeaderCard key={header.id} header={header} onDelete={() => handleDelete(header.id)} />
        ))}
      </ScrollView>
      {isAdding ? (
        <InvoiceForm
          draft={draft}
          saving={save.isPending}
          onChange={setDraft}
          onSave={save.mutate}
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
