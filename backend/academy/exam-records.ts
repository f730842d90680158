import { CLASSROOMS } from '@/academy/classrooms'
import type { CaregiverExamRecord } from '@/academy/study-types'
import { TEACHERS } from '@/console/shell/rights'
import { caregiverNameOf, ownCaregiver } from '../caregiver/desk/caregiver-rows'
import { cityIdOf } from '../caregiver/standing'
import { ownOr404, Refusal } from '../core/answer'
import { accounts } from '../core/auth'
import { numberField } from '../core/body'
import { DAY, localTime } from '../core/clock'
import { maskedPhone } from '../core/masks'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { tell } from '../notices/notices'

interface ExamRecord extends Row {
  accountId: number
  title: string
  qualification_type: string
  status: 'pending' | 'started' | 'completed' | 'expired'
  pass_score: number
  time_limit_min: number
  score?: number
  createdAt: number
}

/** Qualification exams, which are sat outside the app. */
const examRecords = collection<ExamRecord>('caregiver_exams', ['accountId', 'qualification_type'])

const examRow = (exam: ExamRecord): CaregiverExamRecord => ({
  ...pick(exam, [
    'id',
    'title',
    'qualification_type',
    'status',
    'score',
    'pass_score',
    'time_limit_min',
  ]),
  exam_title: exam.title,
  classroom: CLASSROOMS[exam.qualification_type],
  passed: (exam.score ?? 0) >= exam.pass_score,
  created_at: localTime(exam.createdAt),
})

const examsOf = (db: Db, accountId: number) =>
  db(examRecords).page({ where: { accountId } }).list.map(examRow)

/** Phone, title, status, days since it was set, score. */
const SAMPLES: [string, string, ExamRecord['status'], number, number?][] = [
  ['13800000101', '养老护理员上岗理论考核', 'completed', 120, 92],
  ['13800000103', '养老护理员上岗理论考核', 'completed', 60, 72],
  ['13800000101', '消防安全知识考核', 'expired', 45],
  ['13800000103', '养老护理员上岗理论补考', 'started', 6],
  ['13800000101', '失能老人照护实操考核', 'pending', 2],
]

export const examRecordsArea: Area = {
  name: 'academy-exam-records',
  routes(api) {
    api.get('/api/v1/caregiver/exams', 'caregiver', ({ db, caller }) => {
      const exams = examsOf(db, caller.id)
      return { success: true, data: exams, exams }
    })

    api.get('/api/v1/admin/caregivers/:id/exams', TEACHERS, (call) =>
      examsOf(call.db, ownCaregiver(call, call.params.id).id),
    )

    api.get('/api/v1/admin/caregiver-exams', TEACHERS, ({ db, cities, query }) => {
      const qualification_type = query.get('qualification_type')
      const { list } = db(examRecords).page({
        where: qualification_type ? { qualification_type } : {},
        fits: ({ accountId }) => cities.has(cityIdOf(db, accountId)),
      })
      return list.map((exam) => {
        const account = db(accounts).get(exam.accountId)!
        const caregiver_phone = maskedPhone(account.phone)
        return { ...examRow(exam), caregiver_name: caregiverNameOf(account), caregiver_phone }
      })
    })

    api.post(
      '/api/v1/admin/caregiver-exams/:id/score',
      { ...TEACHERS, action: '考试人工评分' },
      ({ db, now, cities, params, body, logAs }) => {
        const exam = ownOr404(db(examRecords).get(Number(params.id)), ({ accountId }) =>
          cities.reaches(cityIdOf(db, accountId)),
        )
        const score = numberField(body.score, { most: 100 }, '分数须在 0 到 100 之间')
        if (exam.status === 'completed') throw new Refusal(409, 'SCORED', '该考试已评分')
        db(examRecords).update(exam.id, { status: 'completed', score })
        const verdict = score >= exam.pass_score ? '已通过' : `未达到 ${exam.pass_score} 分，未通过`
        const content = `「${exam.title}」得分 ${score}，${verdict}。`
        tell(
          db,
          exam.accountId,
          { type: 'system', topic: 'exam', title: '考试成绩已公布', content },
          now,
        )
        logAs(`${caregiverNameOf(db(accounts).get(exam.accountId)!)}「${exam.title}」评分 ${score}`)
      },
    )
  },
  seedsAfter: ['login'],
  seed(db, { now }) {
    for (const [phone, title, status, days, score] of SAMPLES) {
      const account = db(accounts).find({ role: 'caregiver', phone })
      if (!account) continue
      db(examRecords).insert({
        accountId: account.id,
        title,
        status,
        score,
        createdAt: now - days * DAY,
        qualification_type: 'nursing_aide',
        pass_score: 80,
        time_limit_min: 45,
      })
    }
  },
}
