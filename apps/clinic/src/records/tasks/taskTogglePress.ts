/** What takes longer was no press, or another one. */
const PRESS_MS = 1000;

type Press = { taskId: string; toggle: () => void; beganAt: number; isAnswered: boolean };
let press: Press | undefined;

/**
 * A press on a task's box begins. The calendar's grid hears the end of it too, and on phones perhaps the grid alone:
 * whoever hears it first answers it.
 */
export const markTaskTogglePress = (taskId: string, toggle: () => void) => {
  press = { taskId, toggle, beganAt: Date.now(), isAnswered: false };
};

/** Toggles the task if the press that has ended was on its box, and says whether it was. */
export const takeTaskTogglePress = (taskId: string): boolean => {
  if (press?.taskId !== taskId || Date.now() - press.beganAt > PRESS_MS) return false;
  const { isAnswered, toggle } = press;
  press.isAnswered = true;
  if (!isAnswered) toggle();
  return true;
};
