import { DAY, localDate, timeAt } from '../core/clock'
import type { Area } from '../core/platform'
import { type ResourceRecord, studyChapters, studyCourses, studyResources } from './course-records'
import { papers, questionCategories, studyTasks } from './records'

const SKIN_CHECK = `每次翻身时，依次查看枕部、肩胛、肘部、骶尾部和足跟。

一看：皮肤有没有发红、水疱或破损。
二按：用手指轻按发红处，松开后不褪色，就是压疮的早期表现。
三记：记下部位和大小，当天告知家属。

发红处不要按摩，也不要热敷。保持皮肤清洁干燥、床单平整，至少每 2 小时翻身一次。`

export const sampleCourse: Area = {
  name: 'academy-sample-course',
  seedsAfter: ['academy-sample-exams'],
  seed(db, { now }) {
    const category_id = db(questionCategories).find({ name: '压疮预防' })?.id
    if (!category_id) return
    const addResource = (
      fields: Pick<ResourceRecord, 'title' | 'type'> & Partial<ResourceRecord>,
    ) =>
      db(studyResources).insert({
        category_id,
        knowledge_tags: [],
        cover: null,
        file: null,
        content: null,
        images: [],
        duration: null,
        no_seek: false,
        is_published: true,
        ...fields,
      }).id
    addResource({ title: '居家照护要点手册', type: 'pdf', file: '/sample/course-notes.pdf' })
    const article = addResource({
      title: '受压部位的皮肤观察',
      type: 'article',
      knowledge_tags: ['皮肤观察'],
      cover: '/sample/article-bed.webp',
      content: SKIN_CHECK,
    })
    const film = addResource({
      title: '卧床老人翻身示范',
      type: 'video',
      knowledge_tags: ['压疮预防', '翻身'],
      cover: '/sample/course.webp',
      file: '/sample/course-turning-clip.mp4',
      no_seek: true,
      transcode: { until: 0, seconds: 8 },
    })

    const course = db(studyCourses).insert({
      title: '压疮预防与翻身照护',
      cover: '/sample/course.webp',
      description: '学会为卧床老人翻身，及早发现压疮。',
      category_id,
      caregiver_tags: ['新护工', '在职护工'],
      paper_id: db(papers).find({ category_id })?.id ?? null,
      status: 'published',
    })
    const chapters = [
      { title: '翻身操作示范', content_type: 'video', resource_id: film, no_seek: true },
      { title: '皮肤观察要点', content_type: 'article', resource_id: article },
      { title: '压疮预防小测', content_type: 'quiz', quiz_category_id: category_id },
    ] as const
    for (const [sort_order, chapter] of chapters.entries()) {
      db(studyChapters).insert({
        course_id: course.id,
        sort_order,
        resource_id: null,
        no_seek: false,
        quiz_category_id: null,
        quiz_count: 3,
        quiz_difficulty: 'medium',
        ...chapter,
      })
    }

    db(studyTasks).insert({
      title: '压疮预防专项培训',
      course_id: course.id,
      paper_id: null,
      assign_scope: 'all',
      assign_city_ids: [],
      assign_levels: [],
      assign_tags: [],
      startAt: timeAt(localDate(now - 3 * DAY), '09:00'),
      endAt: timeAt(localDate(now + 90 * DAY), '18:00'),
      status: 'published',
      is_active: true,
    })
  },
}
