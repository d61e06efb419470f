import { createContext, useContext } from 'react';

/** What a row is called: its controls say so, since other rows have the same ones. A layer that they open does not. */
export const RowNameContext = createContext<string | undefined>(undefined);

export const useRowName = () => useContext(RowNameContext);

/** "تعديل: صيانة الضاغط", and after a value "الحالة: منتهية، تبييض". */
export const sayInRow = (label: string, name: string | undefined) =>
  name ? `${label}${label.includes(': ') ? '،' : ':'} ${name}` : label;

export const useLabelInRow = (label: string) => sayInRow(label, useRowName());
