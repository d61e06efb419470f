import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { TASKS_VIEW_ANY_ABILITY } from '#/records/tasks/tasksPermissions';
import { AllTasksContent } from '#/screens/tasks/AllTasksContent';

/**
 * The clinic's tasks beside the calendar. They keep their filters in an address of their own, since the browser's
 * belongs to the calendar.
 */
export const TasksMiniApp = () => (
  <ProtectedScreen ability={TASKS_VIEW_ANY_ABILITY}>
    <EmbeddedAddress>
      <AllTasksContent embedded />
    </EmbeddedAddress>
  </ProtectedScreen>
);
