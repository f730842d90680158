import { Notice } from './notice'

type Props = { value: string; onChange: (none: '') => void }

/** Says that a list holds only the record that a link has named, and leads back to all of it. */
export const LinkedRecord = ({ value, onChange }: Props) =>
  value ? (
    <Notice action={{ label: '显示全部记录', onPress: () => onChange('') }}>
      仅显示您打开的这一条
    </Notice>
  ) : null
