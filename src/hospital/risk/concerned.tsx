import { Line } from '@/console/kit'

type Props = { medical_order_id?: number | null; patient_id?: number | null }

/** The work order and the patient of an alert or an incident, as far as it names them. */
export function Concerned({ medical_order_id, patient_id }: Props) {
  return (
    <>
      {medical_order_id ? <Line>{`工单 ${medical_order_id}`}</Line> : null}
      {patient_id ? <Line>{`患者ID ${patient_id}`}</Line> : null}
    </>
  )
}
