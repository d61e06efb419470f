import { normalizeDaySegments, segmentsEqual } from '#/records/schedules/week/daySegments';
import type { ScheduleSubject } from '#/records/schedules/week/scheduleWeek';
import { textOfSubject } from './mergeFreshSubjects';

const MAX_STEPS = 50;
/** Changes that follow each other sooner are one step. */
const BURST_MS = 250;

/** Whether the change was automatic: periods were sorted and merged, or a day's status followed its periods. */
const isTidied = (before: ScheduleSubject, after: ScheduleSubject) =>
  before.followsClinic === after.followsClinic &&
  after.days.every(({ segments }, index) => {
    const earlier = before.days[index]?.segments ?? [];
    return segmentsEqual(segments, earlier) || segmentsEqual(segments, normalizeDaySegments(earlier));
  });

/** Whether the hours are as they were stored. */
const isUntouched = (subject: ScheduleSubject) => textOfSubject(subject) === subject.begunWith;

const NOTHING_DONE = { canUndo: false, canRedo: false };

/** The undo history of one subject's week. */
export class ScheduleHistory {
  #past: ScheduleSubject[] = [];
  /** The next step to redo comes first. */
  #future: ScheduleSubject[] = [];
  #current: ScheduleSubject | undefined;
  /** The week before the changes that are no step yet. */
  #beforeBurst: ScheduleSubject | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** The field in which the last step was made, while nothing else has been done. */
  #lastField: string | undefined;
  #state = NOTHING_DONE;
  readonly #listeners = new Set<() => void>();

  readonly subscribe = (listener: () => void) => {
    this.#listeners.add(listener);
    return () => {
      this.#listeners.delete(listener);
    };
  };

  readonly getState = () => this.#state;

  /**
   * Records the form's state for undo. Consecutive changes in the same focused field are one step. A week that was
   * stored by somebody else is no step: undoing it would overwrite theirs.
   */
  see(subject: ScheduleSubject, field?: string) {
    const before = this.#current;
    this.#current = subject;
    if (before?.memberId !== subject.memberId) this.#forget();
    else if (textOfSubject(before) === textOfSubject(subject)) {
      if (before.begunWith !== subject.begunWith) this.#rebase(subject);
    } else if (!isTidied(before, subject) && !(isUntouched(before) && isUntouched(subject))) {
      this.#beforeBurst ??= before;
      clearTimeout(this.#timer);
      this.#timer = setTimeout(() => this.#endBurst(field), BURST_MS);
    }
  }

  /** Takes back the last step. Returns the week before it, which the form is to show. */
  undo() {
    return this.#exchange(this.#past.pop(), (current) => this.#future.unshift(current));
  }

  redo() {
    return this.#exchange(this.#future.shift(), (current) => this.#remember(current));
  }

  /** Cancels the step that is about to be recorded. */
  readonly stop = () => {
    clearTimeout(this.#timer);
    this.#beforeBurst = undefined;
  };

  #endBurst(field: string | undefined) {
    const isTypedOn = field !== undefined && field === this.#lastField;
    const before = isTypedOn ? this.#past.pop() : this.#beforeBurst;
    this.stop();
    const isStep = before && this.#current && textOfSubject(before) !== textOfSubject(this.#current);
    this.#lastField = isStep ? field : undefined;
    if (isStep) {
      this.#remember(before);
      this.#future = [];
    }
    this.#notify();
  }

  #exchange(next: ScheduleSubject | undefined, keep: (current: ScheduleSubject) => void) {
    if (!next || !this.#current) return undefined;
    this.stop();
    this.#lastField = undefined;
    keep(this.#current);
    this.#current = next;
    this.#notify();
    return next;
  }

  #remember(step: ScheduleSubject) {
    this.#past = [...this.#past, step].slice(-MAX_STEPS);
  }

  /** After a save, the remembered steps count as edits of the saved hours. */
  #rebase({ begunWith }: ScheduleSubject) {
    const goOn = (step: ScheduleSubject) => ({ ...step, begunWith });
    this.#beforeBurst &&= goOn(this.#beforeBurst);
    this.#past = this.#past.map(goOn);
    this.#future = this.#future.map(goOn);
  }

  #forget() {
    this.stop();
    this.#lastField = undefined;
    this.#past = [];
    this.#future = [];
    this.#notify();
  }

  #notify() {
    this.#state = { canUndo: this.#past.length > 0, canRedo: this.#future.length > 0 };
    for (const listener of this.#listeners) listener();
  }
}
