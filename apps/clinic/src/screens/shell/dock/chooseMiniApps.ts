import { PATIENTS_MINI_APP_KEY } from '#/records/treatments/workspace/calendarWorkspace';

export const TASKS_MINI_APP_KEY = 'tasks';
export const AI_CHAT_MINI_APP_KEY = 'ai-chat';

const CALENDAR_MINI_APPS = [TASKS_MINI_APP_KEY, PATIENTS_MINI_APP_KEY] as const;

export type MiniAppKey = (typeof CALENDAR_MINI_APPS)[number] | typeof AI_CHAT_MINI_APP_KEY;

type Situation = { activeTab: string | null; seesCalendar: boolean; hasAiChat: boolean };

/** The mini apps beside a tab. */
export const chooseMiniApps = ({ activeTab, seesCalendar, hasAiChat }: Situation): MiniAppKey[] => {
  if (activeTab === null) return [];
  return [
    ...(activeTab === 'appointments' && seesCalendar ? CALENDAR_MINI_APPS : []),
    ...(hasAiChat ? ([AI_CHAT_MINI_APP_KEY] as const) : []),
  ];
};
