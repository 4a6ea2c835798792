import { makeElement } from '#elements/makeElement';

const field = { autocapitalize: 'off', spellcheck: 'false', class: 'adm-wide', 'data-keep': '' } as const;

/** Any account may sign in here; who is no admin is told so afterwards. */
export function signInForm(signIn: (name: string, password: string) => Promise<void>): HTMLElement {
  const name = makeElement('input', {
    ...field,
    placeholder: 'Username or email',
    'aria-label': 'Username or email',
    autocomplete: 'username',
    testid: 'admin-username',
  });
  const password = makeElement('input', {
    ...field,
    type: 'password',
    placeholder: 'Password',
    'aria-label': 'Password',
    autocomplete: 'current-password',
    testid: 'admin-password',
  });
  const error = makeElement('p', { class: 'adm-error', role: 'alert', testid: 'admin-login-error' });
  error.hidden = true;
  const submit = makeElement(
    'button',
    { type: 'submit', class: 'adm-btn primary', testid: 'admin-login' },
    'Sign in',
  );
  const form = makeElement(
    'form',
    { class: 'adm-card adm-sign-in' },
    makeElement('h2', {}, 'Admin sign in'),
    name,
    password,
    error,
    submit,
  );
  form.addEventListener('submit', async (event) => {
    event.preventDefault();
    submit.disabled = true;
    error.hidden = true;
    try {
      await signIn(name.value.trim(), password.value);
    } catch (problem) {
      error.textContent = problem instanceof Error ? problem.message : 'Sign in failed.';
      error.hidden = false;
      submit.disabled = false;
    }
  });
  queueMicrotask(() => {
    if (!form.contains(document.activeElement)) name.focus(); // once it is in the page
  });
  return form;
}
