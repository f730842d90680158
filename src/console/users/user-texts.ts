export const UNNAMED = '未命名用户'
