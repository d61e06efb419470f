/** How many stages the download of one priority may have. PowerSync knows only the stages: they are its priorities. */
export const STAGES_OF_A_PRIORITY = 1000;

/** A device that has this stage has all rows of the priority. */
export const lastStageOf = (priority: number): number => priority * STAGES_OF_A_PRIORITY;

export const isLastStage = (stage: number): boolean => stage % STAGES_OF_A_PRIORITY === 0;
