import type { Observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { Checkbox } from '#/components/Checkbox';

type Props = {
  field$: Observable<boolean>;
  /** Remembers the choice for the next start. */
  persisted$?: Observable<boolean>;
  label: string;
  testID: string;
};

/** Chooses whether suggestions take something into account. */
export const ConsiderationCheckbox = ({ field$, persisted$, label, testID }: Props) => (
  <Checkbox
    label={label}
    isChecked={useValue(field$)}
    onChange={(isConsidered) => {
      field$.set(isConsidered);
      persisted$?.set(isConsidered);
    }}
    testID={testID}
  />
);
