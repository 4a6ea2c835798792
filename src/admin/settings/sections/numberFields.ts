import { makeElement } from '#elements/makeElement';
import { numberRule } from '#wire/settingsRules';
import { field } from './field';

/** A field for each number of the group, which it edits. An empty one is not a number, and so a problem. */
export function numberFields(group: object, changed: () => void): HTMLElement {
  const fields = Object.entries(group).map(([key, value]) => {
    const { label, most } = numberRule(key);
    const input = makeElement('input', {
      type: 'number',
      min: 0,
      max: most,
      step: 1,
      'aria-label': label,
      testid: `admin-config-${key}`,
    });
    input.value = Number.isNaN(value) ? '' : String(value);
    input.addEventListener('input', () => {
      Object.assign(group, { [key]: input.valueAsNumber });
      changed();
    });
    return field(label, input, `0–${most.toLocaleString('en-US')}`);
  });
  return makeElement('div', { class: 'ops-numbers' }, ...fields);
}
