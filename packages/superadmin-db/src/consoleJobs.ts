/** Long work that the server does for an operator. */
export const JOB_STATUSES = ['queued', 'running', 'succeeded', 'failed', 'cleaning_up', 'cleaned'] as const;
export type JobStatus = (typeof JOB_STATUSES)[number];

const FINAL_STATUSES: readonly string[] = ['succeeded', 'failed', 'cleaned'] satisfies JobStatus[];

/** Nothing changes any more unless an operator wants it. An unknown status may still change. */
export const isFinalStatus = (status: string): boolean => FINAL_STATUSES.includes(status);

export type JobProgress = { stage: string; done: number; total: number };
