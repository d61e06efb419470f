/*
 * Checks how nested providers merge their ids, by reading the hook's result inside two of them.
 */
import { renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { type ImpliedContext, ImpliedContextProvider, useImpliedContext } from './impliedContext';

const impliedWithin = (outer: ImpliedContext, inner: ImpliedContext) =>
  renderHook(useImpliedContext, {
    wrapper: ({ children }) => (
      <ImpliedContextProvider {...outer}>
        <ImpliedContextProvider {...inner}>{children}</ImpliedContextProvider>
      </ImpliedContextProvider>
    ),
  }).result.current;

test('a provider passes on what it is not given from the outer one', () => {
  expect(renderHook(useImpliedContext).result.current).toEqual({});
  // The inner treatment replaces the outer one, while the patient is inherited.
  expect(impliedWithin({ patientProfileId: 'lina', treatmentId: 'crown' }, { treatmentId: 'filling' })).toEqual({
    patientProfileId: 'lina',
    treatmentId: 'filling',
  });
  // An id passed as undefined counts as not given and must not erase the outer one.
  expect(impliedWithin({ memberId: 'rana' }, { memberId: undefined })).toEqual({ memberId: 'rana' });
});
