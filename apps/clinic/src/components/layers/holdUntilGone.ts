import { keyboard } from '#/device/keyboard';
import { dropKeys, held, holdUntilFocus, OPEN_LAYERS } from './heldKeys.web';

/**
 * Called when a form closes, which is still drawn for a moment. What is typed meanwhile is for the form that opens next,
 * and else for nobody: a second Enter would press what lies beneath.
 */
export const holdUntilGone = (form: Element) => {
  // Whoever is back in another form, or in a field of the page, types on there.
  const isInField = keyboard.isTyping() && !form.contains(document.activeElement);
  if (isInField || document.querySelector(OPEN_LAYERS)) return;
  const end = holdUntilFocus((focused) => {
    // A screen reader has moved on, and what comes from now on is meant for its new place.
    if (!focused.closest(OPEN_LAYERS) && held.holders.size === 1) held.events = [];
    return true;
  });
  const observer = new MutationObserver(() => {
    if (form.isConnected && !form.matches(OPEN_LAYERS)) return;
    observer.disconnect();
    end();
    const isForNobody = held.state === 'returning' && !document.querySelector(OPEN_LAYERS);
    if (isForNobody && held.events.length > 0) dropKeys();
  });
  observer.observe(document.body, { childList: true, subtree: true, attributeFilter: ['data-state'] });
};
