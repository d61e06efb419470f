import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { TASKS_VIEW_ANY_ABILITY } from '#/records/tasks/tasksPermissions';
import { AllTasksContent } from '#/screens/tasks/AllTasksContent';

/** The clinic's tasks beside the calendar, to which the address belongs. */
export const TasksMiniApp = () => (
  <ProtectedScreen ability={TASKS_VIEW_ANY_ABILITY}>
    <EmbeddedAddress>
      <AllTasksContent embedded />
    </EmbeddedAddress>
  </ProtectedScreen>
);
