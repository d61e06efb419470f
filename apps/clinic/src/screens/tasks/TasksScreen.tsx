import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { TASKS_VIEW_ANY_ABILITY } from '#/records/tasks/tasksPermissions';
import { AllTasksContent } from './AllTasksContent';

/** The tab of the clinic's tasks. */
export const TasksScreen = () => (
  <ProtectedScreen ability={TASKS_VIEW_ANY_ABILITY}>
    <FabProvider>
      <AllTasksContent />
      <FabSlot />
    </FabProvider>
  </ProtectedScreen>
);
