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

test('what a provider is not given stays as it is around it', () => {
  expect(renderHook(useImpliedContext).result.current).toEqual({});
  expect(impliedWithin({ patientProfileId: 'lina', treatmentId: 'crown' }, { treatmentId: 'filling' })).toEqual({
    patientProfileId: 'lina',
    treatmentId: 'filling',
  });
  expect(impliedWithin({ memberId: 'rana' }, { memberId: undefined })).toEqual({ memberId: 'rana' });
});
