import { effectiveUserId$ } from '#/library/session/state';
import { pickOwnParams, type RouteParams, type UrlTexts } from './pickOwnParams';

type Visit = { saved: UrlTexts | undefined; hasIntent: boolean; current: UrlTexts };

export type RestoreRules = {
  /** Names the screen, and the clinic whose filters they are. */
  storageKey: string;
  /** Further keys by which a link says what it wants to show. */
  isIntentKey?: (key: string) => boolean;
  /** What the address should hold on a visit; null leaves it alone. */
  buildRestore?: (visit: Visit) => UrlTexts | null;
  onRemember?: (current: UrlTexts) => void;
};

const remembered = new Map<string, UrlTexts>();
/** Each user has filters of their own: the process outlives a sign-out. */
const keyOf = (storageKey: string) => `${effectiveUserId$.peek()} ${storageKey}`;

export const getRememberedUrlState = (storageKey: string) => remembered.get(keyOf(storageKey));
export const clearRememberedUrlState = () => remembered.clear();

/** A link that says what it wants to show is obeyed; anybody else finds the screen as it was left. */
export const defaultBuildRestore = ({ saved, hasIntent }: Visit): UrlTexts | null =>
  hasIntent ? null : (saved ?? null);

type Options = RestoreRules & { urlKeys: readonly string[] };

/** Remembers the filters of one screen, and gives them back when somebody returns to it without any. */
export const createRestoreController = (initial: Options) => {
  let options = initial;
  let arrivalKeys: readonly string[] = [];
  let isHandled = false;

  return {
    setOptions: (next: Options) => {
      options = next;
    },
    /** The screen was entered, with these keys in its address. */
    onVisit: (keys: readonly string[]) => {
      arrivalKeys = keys;
      isHandled = false;
    },
    /** Gives what has to be written into the address, if anything. */
    onParams: (params: RouteParams): UrlTexts | null => {
      const { storageKey, urlKeys, isIntentKey, buildRestore = defaultBuildRestore, onRemember } = options;
      const ownKeys = new Set(urlKeys);
      const current = pickOwnParams(params, ownKeys);
      if (!isHandled) {
        isHandled = true;
        const hasIntent = arrivalKeys.some((key) => ownKeys.has(key) || isIntentKey?.(key));
        const restored = buildRestore({ saved: getRememberedUrlState(storageKey), hasIntent, current }) ?? {};
        const patch = Object.entries(restored).filter(([key, text]) => current[key] !== text);
        if (patch.length > 0) return Object.fromEntries(patch);
      }
      remembered.set(keyOf(storageKey), current);
      onRemember?.(current);
      return null;
    },
  };
};
