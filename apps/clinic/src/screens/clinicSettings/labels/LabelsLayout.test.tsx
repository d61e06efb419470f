/*
 * Renders the labels layout with the patient page in a test clinic, and checks what an empty list
 * says without the permission to add, and before and after the first sync. The clinic is closed at
 * the end of a test, as there is no shared cleanup.
 */
import { act, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { openTestClinic } from '#test/openTestClinic';
import { LabelsLayout } from './LabelsLayout';
import { PatientLabelsPage } from './labelPages';

it('hides the floating add button on phones without the permission to add', async () => {
  const clinic = await openTestClinic();
  // Switches to the touch layout, where the add button floats.
  isMouseDrivenUi$.set(false);
  clinic.refused.add('patient_labels.add');
  await clinic.show(
    <LabelsLayout>
      <PatientLabelsPage />
    </LabelsLayout>,
  );
  await screen.findByText('لا وسوم لعرضها بعد');
  expect(screen.queryByTestId('add-label')).toBeNull();
  await clinic.close();
});

it('says that there are no labels only once all have arrived', async () => {
  const clinic = await openTestClinic();
  // Set before rendering, so that the empty list is first seen as unfinished.
  clinic.currentStatus.isFirstSyncCompleted = false;
  await clinic.show(
    <LabelsLayout>
      <PatientLabelsPage />
    </LabelsLayout>,
  );
  await screen.findByText('نُحضّر بيانات الوسوم');
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  await screen.findByText('لا توجد وسوم');
  await clinic.close();
});
