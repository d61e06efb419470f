/*
 * Translates between the status and overdue filters and the keys of their pills. A press arrives
 * as the whole next selection; comparing it with the keys of the previous filter tells which pill
 * was added, and that pill decides the result.
 */
import { diffSelection, valuesAfter } from '#/library/lists/selections';
import { TASK_STATUS_FILTERS, type TaskListFilters } from './taskListFilters';

const STATUS_KEY_PREFIX = 'status.';

type StatusAxis = Pick<TaskListFilters, 'status' | 'overdue'>;
type StatusPill = 'all' | 'overdue' | NonNullable<TaskListFilters['status']>;

export const statusKey = (status: StatusPill) => STATUS_KEY_PREFIX + status;

/** The values of the pills that are chosen. */
export const statusSelectionKeys = ({ status, overdue }: StatusAxis): string[] => [
  statusKey(status ?? 'all'),
  ...(overdue ? [statusKey('overdue')] : []),
];

type Change = { prev: StatusAxis; nextStatusKeys: readonly string[] };

/** The filter after other pills were chosen. Only open tasks are overdue. */
export const resolveStatusAxis = ({ prev, nextStatusKeys }: Change): StatusAxis => {
  const { added } = diffSelection(statusSelectionKeys(prev), nextStatusKeys);
  const [chosen] = valuesAfter(STATUS_KEY_PREFIX, added);
  switch (chosen) {
    case 'all':
      return { status: null, overdue: false };
    case 'completed':
      return { status: 'completed', overdue: false };
    case 'overdue':
      return { status: 'open', overdue: true };
    case 'open':
      // An address may hold overdue without a status; choosing open then keeps it.
      return { status: 'open', overdue: prev.overdue };
    default: {
      // Reached when a pill was taken out: ['status.open'] gives open, and an empty selection
      // gives null.
      const status = TASK_STATUS_FILTERS.find((name) => nextStatusKeys.includes(statusKey(name))) ?? null;
      return { status, overdue: status !== null && nextStatusKeys.includes(statusKey('overdue')) };
    }
  }
};
