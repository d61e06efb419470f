/*
 * Gives search results a common pressable frame with a rail at its start, around whatever lines a
 * result passes as children. Pressing hands the whole row back to the caller. Results build the
 * test ids of their own lines from the same function as the frame, so both begin alike.
 */
import type { ReactNode } from 'react';
import { Pressable } from 'react-native';
import { StartRail } from '#/components/StartRail';
import { mergeClasses } from '#/utils/mergeClasses';
import type { CalendarSearchRow } from './CalendarSearchRow';

export type ResultProps = {
  row: CalendarSearchRow;
  searchTerm: string;
  onPress: (row: CalendarSearchRow) => void;
};

/**
 * The key of a task has a prefix, so a task `call` gives `appointment-search-result-task-call`.
 */
export const resultTestID = ({ key }: CalendarSearchRow) => `appointment-search-result-${key}`;

type Props = Omit<ResultProps, 'searchTerm'> & {
  label: string;
  /**
   * Without it the rail keeps the color of its class.
   */
  railColor?: string;
  /** The reason why the result is dimmed. */
  muted?: 'completed' | 'cancelled' | false;
  children: ReactNode;
};

/** The pressable frame of a result. */
export const ResultShell = ({ row, onPress, label, railColor, muted = false, children }: Props) => (
  <Pressable
    role="button"
    aria-label={label}
    testID={resultTestID(row)}
    onPress={() => onPress(row)}
    className={mergeClasses(
      'w-full px-4 py-1.5 active:bg-background-200 web:hover:bg-background-100 web:focus-visible:-outline-offset-2',
      muted && 'opacity-60',
    )}
    {...(muted && { dataSet: { [muted]: 'true' } })}
  >
    <StartRail
      className="gap-1 py-0.5 ps-3"
      railClassName="w-1 rounded-full bg-outline-300"
      railStyle={railColor ? { backgroundColor: railColor } : undefined}
    >
      {children}
    </StartRail>
  </Pressable>
);
