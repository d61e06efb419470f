import type { ReactNode } from 'react';
import { Checkbox } from '../Checkbox';

type Props = {
  /** Spoken for what is drawn. */
  label: string;
  isChecked: boolean;
  onToggle: () => void;
  children: ReactNode;
  testID?: string;
};

/** One of the things that a list can be filtered by: a whole row to press. */
export const FilterChoice = ({ onToggle, ...props }: Props) => (
  <Checkbox
    {...props}
    onChange={onToggle}
    // The list cuts off what lies around a row.
    className="rounded-none px-4 active:bg-background-200 web:-outline-offset-2 web:hover:bg-background-100"
  />
);
