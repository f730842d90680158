import { useIsFocused } from 'expo-router'
import type { ReactNode } from 'react'
import { Page } from './page'

type Props = { route: { name: string }; children: ReactNode }

function StackPage({ route, children }: Props) {
  return (
    <Page name={route.name} isInFront={useIsFocused()}>
      {children}
    </Page>
  )
}

/** The `screenLayout` of a navigator whose screens are pages. */
export const pageLayout = (props: Props) => <StackPage {...props} />
