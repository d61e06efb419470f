/** Long work that the server does for an operator. */
export const JOB_STATUSES = ['queued', 'running', 'succeeded', 'failed', 'cleaning_up', 'cleaned'] as const;
export type JobStatus = (typeof JOB_STATUSES)[number];

const FINAL_STATUSES: readonly string[] = ['succeeded', 'failed', 'cleaned'] satisfies JobStatus[];

/** Whether a job has ended: its status only changes if an operator asks for it. Unknown ones may still change. */
export const isFinalStatus = (status: string): boolean => FINAL_STATUSES.includes(status);

export type JobProgress = { stage: string; done: number; total: number };
