import type { ReactNode } from 'react';
import { Checkbox } from '../Checkbox';

type Props = {
  /** The accessible name of `children`. */
  label: string;
  isChecked: boolean;
  onToggle: () => void;
  children: ReactNode;
  testID?: string;
};

/** The checkbox of one value to filter by, as wide as its row. */
export const FilterChoice = ({ onToggle, ...props }: Props) => (
  <Checkbox
    {...props}
    onChange={onToggle}
    // The outline is within the row, since the list clips what is outside.
    className="rounded-none px-4 active:bg-background-200 web:-outline-offset-2 web:hover:bg-background-100"
  />
);
