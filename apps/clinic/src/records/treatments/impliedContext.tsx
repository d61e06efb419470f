import { createContext, type ReactNode, useContext, useMemo } from 'react';

export type ImpliedContext = {
  readonly patientProfileId?: string;
  readonly treatmentId?: string;
  /** A membership. */
  readonly memberId?: string;
};

const Context = createContext<ImpliedContext>({});

/** Whose records the screens beneath show: what is not given stays as it is around the provider. */
export function ImpliedContextProvider({
  patientProfileId,
  treatmentId,
  memberId,
  children,
}: ImpliedContext & { children: ReactNode }) {
  const around = useContext(Context);
  const implied = useMemo(
    () => ({
      ...around,
      ...(patientProfileId !== undefined && { patientProfileId }),
      ...(treatmentId !== undefined && { treatmentId }),
      ...(memberId !== undefined && { memberId }),
    }),
    [around, patientProfileId, treatmentId, memberId],
  );
  return <Context.Provider value={implied}>{children}</Context.Provider>;
}

export const useImpliedContext = () => useContext(Context);
export const useImpliedPatientId = () => useImpliedContext().patientProfileId;
export const useImpliedTreatmentId = () => useImpliedContext().treatmentId;
export const useImpliedMemberId = () => useImpliedContext().memberId;
