import ContactRound from 'lucide-react-native/icons/contact-round';
import ListTodo from 'lucide-react-native/icons/list-todo';
import MessageCircle from 'lucide-react-native/icons/message-circle';
import { useMemo } from 'react';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { MiniAppRail } from '#/components/miniApps/MiniAppRail';
import { MiniAppSidebar } from '#/components/miniApps/MiniAppSidebar';
import { MiniAppHostAvailableProvider } from '#/components/miniApps/miniAppHeader';
import type { MiniAppDescriptor } from '#/components/miniApps/miniAppSidebar';
import { PATIENTS_MINI_APP_KEY } from '#/records/treatments/workspace/calendarWorkspace';
import { AiChatMiniApp } from './AiChatMiniApp';
import { AI_CHAT_MINI_APP_KEY, type MiniAppKey, TASKS_MINI_APP_KEY } from './chooseMiniApps';
import { PatientsMiniApp } from './PatientsMiniApp';
import { TasksMiniApp } from './TasksMiniApp';

const miniApps: readonly (MiniAppDescriptor & { key: MiniAppKey })[] = [
  {
    key: TASKS_MINI_APP_KEY,
    title: 'المهام',
    icon: ListTodo,
    render: () => <TasksMiniApp />,
  },
  {
    key: PATIENTS_MINI_APP_KEY,
    title: 'المرضى',
    icon: ContactRound,
    render: () => (
      <ThemedSuspenseAndErrorBoundary variant="compact">
        <PatientsMiniApp />
      </ThemedSuspenseAndErrorBoundary>
    ),
  },
  {
    key: AI_CHAT_MINI_APP_KEY,
    title: 'المحادثة الذكية',
    icon: MessageCircle,
    defaultWidth: 380,
    render: () => <AiChatMiniApp />,
  },
];

export default function DockedMiniApps({ keys }: { keys: readonly MiniAppKey[] }) {
  const chosen = keys.join();
  const apps = useMemo(() => miniApps.filter(({ key }) => chosen.split(',').includes(key)), [chosen]);
  return (
    <MiniAppHostAvailableProvider available={keys.includes(PATIENTS_MINI_APP_KEY)}>
      <MiniAppSidebar apps={apps} />
      <MiniAppRail apps={apps} className="bg-background-0" />
    </MiniAppHostAvailableProvider>
  );
}
