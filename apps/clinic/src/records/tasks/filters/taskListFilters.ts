import { COLLEAGUE_ROLES } from '@quorvelane/domain/permissions/roles';
import { createUrlKeys } from '#/library/lists/urlState/createUrlKeys';
import {
  createEnumArrayParser,
  createEnumParser,
  parseAsBoolean,
  parseAsNullableUUIDArray,
} from '#/library/lists/urlState/parsers';
import type { UrlValues } from '#/library/lists/urlState/UrlParser';

export const TASK_STATUS_FILTERS = ['open', 'completed'] as const;
export const TASK_DUE_FILTERS = ['today', 'thisWeek', 'nextWeek'] as const;

export const taskFiltersParsers = {
  mine: parseAsBoolean,
  /** Null for all tasks. */
  status: createEnumParser(TASK_STATUS_FILTERS),
  /** Only open tasks that are late. */
  overdue: parseAsBoolean,
  unassigned: parseAsBoolean,
  roles: createEnumArrayParser(COLLEAGUE_ROLES),
  members: parseAsNullableUUIDArray,
  due: createEnumParser(TASK_DUE_FILTERS),
};

/** The filters of the clinic's list of tasks. `TaskAssigneeFilter` is part of them. */
export type TaskListFilters = UrlValues<typeof taskFiltersParsers>;

export const EMPTY_TASK_FILTERS: TaskListFilters = {
  mine: false,
  status: null,
  overdue: false,
  unassigned: false,
  roles: null,
  members: null,
  due: null,
};

const { toUrl, fromUrl } = createUrlKeys({ roles: 'role', members: 'member' });

/** The filters as the address holds them. */
export const taskFiltersParsersByUrlKey = toUrl(taskFiltersParsers);
export const taskFiltersToUrl = toUrl<TaskListFilters>;
export const taskFiltersFromUrl = fromUrl<TaskListFilters>;
