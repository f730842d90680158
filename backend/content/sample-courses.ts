import type { SavedCourseItem, VideoCourse } from '@/content/courses/video-course'

type Item = Omit<SavedCourseItem, 'sort_order'>

const film = (name: string, title: string, duration_sec: number, size_bytes: number): Item => ({
  kind: 'video',
  title,
  file_key: `/sample/${name}.mp4`,
  mime_type: 'video/mp4',
  duration_sec,
  size_bytes,
  is_paid_only: false,
})

const course = (
  fields: Partial<VideoCourse> & Pick<VideoCourse, 'title' | 'subtitle' | 'cover'>,
  items: Item[],
): VideoCourse => ({
  description: '',
  rich_content: [],
  tags: [],
  audience: 'all',
  status: 'published',
  price_mode: 'free',
  price: 0,
  allow_once: true,
  allow_sub: false,
  trial_type: 'none',
  trial_value: 0,
  ...fields,
  items: items.map((item, sort_order) => ({ ...item, sort_order })),
})

/** One for each price mode, the oldest first. */
export const sampleCourses = [
  course(
    {
      title: '浴室防跌倒：三处小改动',
      subtitle: '花半天时间，让爸妈洗澡更安心',
      cover: '/sample/article-bathroom.webp',
      tags: ['防跌倒', '适老化'],
      rich_content: [
        { kind: 'p', text: '老人在家跌倒，多发生在**湿滑的浴室**。这节课讲三处马上能做的改动。' },
        { kind: 'ol', items: ['马桶旁装好扶手', '地面铺上防滑垫', '备一把洗澡椅'] },
      ],
    },
    [film('course-bathroom', '浴室防跌倒', 12, 21_427)],
  ),
  course(
    {
      title: '给老人喂饭，怎样不呛咳',
      subtitle: '坐姿、一口的量和饭后半小时',
      cover: '/sample/article-meal.webp',
      tags: ['饮食', '吞咽'],
      price_mode: 'once',
      price: 9.9,
      rich_content: [
        { kind: 'p', text: '吞咽变慢的老人，吃饭急不得。跟着视频练一遍坐姿和喂饭的节奏。' },
        { kind: 'quote', text: '经常呛咳或饭后声音发哑，请及时就医。' },
      ],
    },
    [film('course-meal', '安全喂饭', 12, 21_024)],
  ),
  course(
    {
      title: '术后下床：从站稳到走稳',
      subtitle: '康复师带着练的四个步骤',
      cover: '/sample/service-rehab.webp',
      tags: ['康复训练'],
      price_mode: 'subscription',
      allow_sub: true,
      rich_content: [{ kind: 'p', text: '经医生同意后再开始练习，每一步都要有家人在旁。' }],
    },
    [film('course-walking', '下床四步', 16, 30_199)],
  ),
  course(
    {
      title: '卧床老人翻身与压疮预防',
      subtitle: '一个人也能做，不伤老人也不伤腰',
      cover: '/sample/article-bed.webp',
      tags: ['卧床护理', '压疮'],
      price_mode: 'trial',
      price: 19.9,
      allow_sub: true,
      trial_type: 'seconds',
      trial_value: 5,
      rich_content: [
        { kind: 'h2', text: '这节课讲什么' },
        { kind: 'p', text: '长期卧床的老人，一般**每两小时**要翻一次身。' },
        { kind: 'ol', items: ['翻身前怎么和老人沟通', '手放在哪里最省力', '软枕垫在哪里'] },
        { kind: 'quote', text: '皮肤发红半小时不退，请联系医生或护理员。' },
      ],
    },
    [
      film('course-turning', '翻身三步', 12, 23_435),
      { ...film('course-turning-clip', '每天的检查', 8, 19_277), is_paid_only: true },
      {
        kind: 'image',
        title: '翻身时站在哪里',
        file_key: '/sample/article-bed.webp',
        mime_type: 'image/webp',
        duration_sec: 0,
        size_bytes: 5486,
        is_paid_only: false,
      },
      {
        kind: 'file',
        title: '居家照护每日记录表.pdf',
        file_key: '/sample/course-notes.pdf',
        mime_type: 'application/pdf',
        duration_sec: 0,
        size_bytes: 5096,
        is_paid_only: true,
      },
    ],
  ),
]
