import { createContext, useContext } from 'react';

/** The name of the row around. Labels of its controls include it, since all rows have the same; layers reset it. */
export const RowNameContext = createContext<string | undefined>(undefined);

export const useRowName = () => useContext(RowNameContext);

/** "تعديل: صيانة الضاغط", and after a value "الحالة: منتهية، تبييض". */
export const sayInRow = (label: string, name: string | undefined) =>
  name ? `${label}${label.includes(': ') ? '،' : ':'} ${name}` : label;

export const useLabelInRow = (label: string) => sayInRow(label, useRowName());
