/** The kinds of qualification, each with the name of its classroom. */
export const CLASSROOMS: Record<string, string> = {
  nursing_aide: '养老护理员教室',
  nurse: '护士执业教室',
  therapist: '康复治疗师教室',
}
