import { observable } from '@legendapp/state';
import { type KeyPress, keyboard } from '#/device/keyboard';
import { getHotkeyManager } from './hotkeyManager';
import { hotkeyOf } from './hotkeyOf';

export type HotkeyRecorderOptions = {
  /** People try combinations until `commit` takes the latest. Otherwise the first one ends the recording. */
  isCommittedByHand?: boolean;
  onRecord?: (hotkey: string) => void;
};

type State = {
  isRecording: boolean;
  /** The combinations that were pressed since the recording began. */
  steps: readonly string[];
  recordedHotkey: string | undefined;
};

/** No hotkey has it: a press that is recorded must not run one. */
const SCOPE = 'recording';

/** Records a combination that somebody presses; Escape gives up. */
export class HotkeyRecorder {
  readonly store = observable<State>({ isRecording: false, steps: [], recordedHotkey: undefined });
  private options: HotkeyRecorderOptions;
  private endListening: (() => void) | undefined;

  constructor(options: HotkeyRecorderOptions) {
    this.options = options;
  }

  setOptions = (options: HotkeyRecorderOptions) => {
    this.options = options;
  };

  start = () => {
    this.stop();
    this.store.assign({ isRecording: true, steps: [] });
    getHotkeyManager().enterScope(SCOPE);
    this.endListening = keyboard.listen?.({
      onDown: this.hear,
      onUp: () => {},
      onLeave: this.stop,
      isFirst: true,
    });
  };

  /** Hears no more, but keeps the steps: `commit` may still take the latest. */
  stop = () => {
    if (!this.store.isRecording.peek()) return;
    this.endListening?.();
    getHotkeyManager().leaveScope(SCOPE);
    this.store.isRecording.set(false);
  };

  cancel = () => {
    this.stop();
    this.store.steps.set([]);
  };

  commit = () => {
    const hotkey = this.store.steps.peek().at(-1);
    this.cancel();
    if (!hotkey) return;
    this.store.recordedHotkey.set(hotkey);
    this.options.onRecord?.(hotkey);
  };

  private hear = (press: KeyPress) => {
    press.preventDefault();
    const hotkey = hotkeyOf(press, keyboard.platform);
    if (!hotkey || press.repeat) return;
    if (hotkey === 'Escape') return this.cancel();
    this.store.steps.set([...this.store.steps.peek(), hotkey]);
    if (!this.options.isCommittedByHand) this.commit();
  };
}
