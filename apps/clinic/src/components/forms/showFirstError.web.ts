import { isMouseDrivenUi$ } from '../../library/theme/scaling';

/** Brings what keeps the uppermost form from being saved into sight, once it is marked. */
export const showFirstError = () =>
  requestAnimationFrame(() => {
    const form = [...document.querySelectorAll('[role="dialog"]')].at(-1) ?? document;
    const field = form.querySelector<HTMLElement>('[aria-invalid="true"]');
    field?.scrollIntoView({ block: 'center' });
    // For fingers a keyboard would open, over half of the form.
    if (isMouseDrivenUi$.get()) field?.focus({ preventScroll: true });
  });
