import type { ReactNode } from 'react';

export type SubmitOnEnterProps = {
  /** Does what the form's main button does. */
  onSubmit: () => void;
  children: ReactNode;
};
