/** Runs in the operator's page. Without it the forms work, too, and the page stays as it was loaded. */
export const operatorScript = `
  const text = document.querySelector('textarea');
  const fault = document.getElementById('fault');

  const renew = (page) => {
    // Only the body: the style in the new page's head has another nonce, about which browsers would complain.
    const next = new DOMParser().parseFromString(page.slice(page.indexOf('<body>')), 'text/html');
    const focused = document.activeElement;
    const { top } = focused.getBoundingClientRect();
    for (const part of document.querySelectorAll('[data-live]')) {
      const fresh = next.getElementById(part.id);
      if (!fresh || fresh.isEqualNode(part)) continue;
      // What is the same stays: its pictures need not be loaded again.
      const keep = (node) => {
        const known = node.id && document.getElementById(node.id);
        return known && known.isEqualNode(node) ? known : node;
      };
      part.replaceChildren(...Array.from(fresh.childNodes, keep));
    }
    if (focused.id && document.activeElement !== focused) document.getElementById(focused.id)?.focus();
    // A question that arrives above a half-written answer would push it under a phone's keyboard.
    const { activeElement } = document;
    if (activeElement !== document.body) scrollBy(0, activeElement.getBoundingClientRect().top - top);
  };

  let known;
  const look = async () => {
    try {
      const version = await (await fetch('/helpdesk/version')).text();
      if (version !== known) {
        renew(await (await fetch(location.href)).text());
        known = version;
      }
    } catch {
      // The server is away.
    }
    setTimeout(look, 1000);
  };
  look();

  document.addEventListener('submit', async (event) => {
    event.preventDefault();
    const { target: form, submitter: button } = event;
    const body = new FormData(form, button);
    button.disabled = true;
    fault.textContent = '';
    try {
      const response = await fetch(form.action, { method: 'POST', body });
      if (!response.ok) throw response.status;
      if (form.id === 'answer') {
        text.value = form.elements.file.value = '';
        text.focus();
      }
      renew(await response.text());
    } catch (status) {
      fault.textContent =
        status === 413 ? 'لم يُرسَل: الملفات أكبر من أن تُرسَل معًا.'
        : status === 422 ? 'لم يُرسَل: ينقص الرد نص أو ملف، أو اسم من يرد.'
        : 'تعذّر الوصول إلى الخادم، ولم يُرسَل شيء. المحاولة من جديد ممكنة.';
    }
    button.disabled = false;
  });

  addEventListener('beforeunload', (event) => {
    if (text?.value.trim()) event.preventDefault();
  });

  // On "load", since the pictures only then have their height.
  addEventListener('load', () => document.getElementById('answer')?.scrollIntoView({ block: 'end' }));
`;
