export { AdminKnowledgeScreen } from './knowledge/knowledge-screen'
export { AdminAiConfig } from './settings/ai-config-screen'
export { AdminAiChatDetail } from './transcript/transcript-screen'
export { AdminAiWorkbench } from './workbench/workbench-screen'
