/** Many who ask for care live with these signs: they are an emergency only when they are new. */
const NEW = /突然|忽然|一下子/
const SIGNS = [
  /(说话|讲话|口齿).{0,4}不清|不会说话|说不出话|[脸嘴]角?.{0,2}[歪斜]|眼.{0,4}看不见|晕了|倒地|倒下/,
  /(半边|身子|胳膊|手(?!机)|腿|脚).{0,5}(麻(?!烦)|没力|无力|没劲|没知觉|动不了|不能动|抬不起)|加重|恶化/,
]

/** Who asks for a course, or for care afterwards, names an illness as well. */
const ILLNESS =
  /(突然|忽然|是不是|好像).{0,3}(中风(?!险)|卒中|脑梗|脑出血|脑溢血|心梗)(?!.*(课|培训|讲座|预防|住院|出院|康复|后遗))/

const ALWAYS = [
  /[脸嘴]角?.{0,2}[歪斜]了|昏倒|昏过去|不省人事|没有?(呼吸|心跳)(?![机道科])|血.{0,2}止不住|止不住血|大出血|吐血/,
  /([瓶盒板]|大把).{0,8}(药|安定|片|胶囊).{0,2}([都全]吃(?!完)|吞了)|(安眠药|安定).{0,2}[都全]吃/,
  /把.{0,3}[瓶盒板].{0,8}药吃了/,
  /(一次|一口气|一下子?)吃了.{0,2}瓶|吃了一?整瓶|吃错了?药了|药吃错了|中毒了/,
  /(?<!防|防止|避免)误[服食喝吞]|喝了?.{0,3}(农药|洁厕|消毒液)/,
  /不想活|活不下去|活够了|活着没意思|想死(?!你)|寻死|自杀|轻生|跳楼(?!价)|割腕/,
]

/** Whether somebody writes that a life is in danger now. */
export const isEmergency = (question: string) =>
  [ILLNESS, ...ALWAYS, ...(NEW.test(question) ? SIGNS : [])].some((sign) => sign.test(question))

export const CALL_120 =
  '请先拨打 120，现在就打。等待时身边不要离人，也不要喂水喂药。订单的事，之后再联系我们处理。'
