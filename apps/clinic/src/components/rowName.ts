import { createContext, useContext } from 'react';

/** The surrounding row's name. Its controls' labels include it, to differ from those of other rows. Layers reset it. */
export const RowNameContext = createContext<string | undefined>(undefined);

export const useRowName = () => useContext(RowNameContext);

/** "تعديل: صيانة الضاغط", and after a value "الحالة: منتهية، تبييض". */
export const sayInRow = (label: string, name: string | undefined) =>
  name ? `${label}${label.includes(': ') ? '،' : ':'} ${name}` : label;

export const useLabelInRow = (label: string) => sayInRow(label, useRowName());
