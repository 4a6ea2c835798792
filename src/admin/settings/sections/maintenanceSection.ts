import { adminSection, checkbox, dateTimeField, explained } from '#admin/kit/blocks';
import { makeElement } from '#elements/makeElement';
import type { MaintenanceWindow } from '#wire/publicConfig';
import { maintenanceState, maintenanceText } from '#wire/serviceNotices';
import { longestMaintenanceMessage } from '#wire/settingsRules';
import { field } from './field';

export function maintenanceSection(
  maintenance: MaintenanceWindow,
  preview: HTMLElement,
  changed: () => void,
): HTMLElement {
  const edit = (changes: Partial<MaintenanceWindow>): void => {
    Object.assign(maintenance, changes);
    changed();
  };
  const { on, startsAt, endsAt } = maintenance;
  const message = makeElement('textarea', {
    rows: 2,
    maxlength: longestMaintenanceMessage,
    placeholder: 'Online play is paused for maintenance.',
    testid: 'admin-maintenance-message',
  });
  message.value = maintenance.message;
  message.addEventListener('input', () => edit({ message: message.value }));
  return adminSection(
    'Maintenance',
    explained(
      'No new online matches (quick match, private rooms, guests); running matches finish. On now, or scheduled with a start and end.',
    ),
    checkbox('On now', 'admin-maintenance-on', on, (isOn) => edit({ on: isOn })),
    field('Message players see', message),
    makeElement(
      'div',
      { class: 'adm-row' },
      dateTimeField(
        startsAt,
        (time) => edit({ startsAt: time }),
        'admin-maintenance-starts',
        'Starts (scheduled)',
      ),
      dateTimeField(endsAt, (time) => edit({ endsAt: time }), 'admin-maintenance-ends', 'Ends (“back at”)'),
    ),
    preview,
  );
}

export function maintenancePreview(maintenance: Readonly<MaintenanceWindow>, now: number): string {
  const state = maintenanceState(maintenance, now);
  return state.state === 'off'
    ? 'Players see nothing (off, or scheduled more than a day ahead).'
    : `Players see: “${maintenanceText(state, now)}”`;
}
