/** How many stages the download of one priority may have. The engine knows only stages, as priorities of its own. */
export const STAGES_OF_A_PRIORITY = 1000;

/** With it, a device has all of the priority. */
export const lastStageOf = (priority: number): number => priority * STAGES_OF_A_PRIORITY;

export const isLastStage = (stage: number): boolean => stage % STAGES_OF_A_PRIORITY === 0;
