import { createContext, type ReactNode, useContext, useMemo } from 'react';

export type ImpliedContext = {
  readonly patientProfileId?: string;
  readonly treatmentId?: string;
  /** The id of a membership. */
  readonly memberId?: string;
};

const Context = createContext<ImpliedContext>({});

/**
 * The patient, treatment or member that the screens inside are about. Missing ids are taken from the outer provider.
 */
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
