import type {Permission, PermissionKind, Permissions} from '.';
import {createSignal} from '../signal';

const answers = new Map<PermissionKind, {now: Permission; whenAsked: Permission}>();
const changed = createSignal<[]>('a permission');
let requested: PermissionKind[] = [];

export const driver: Permissions = {
  check: async (kind) => answers.get(kind)?.now ?? 'granted',
  async request(kind) {
    requested.push(kind);
    const answer = answers.get(kind)?.whenAsked ?? 'granted';
    control.set(kind, answer);
    return answer;
  },
  onMicrophoneChange: changed.on,
};

export const control = {
  /** All is granted until this says otherwise. */
  set(kind: PermissionKind, now: Permission, whenAsked: Permission = now) {
    answers.set(kind, {now, whenAsked});
    changed.emit();
  },
  requested: () => requested,
  reset() {
    answers.clear();
    requested = [];
  },
};
