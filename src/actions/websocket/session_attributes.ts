import {SESSION_ATTRIBUTES_OBJECT_TYPE, SESSION_ATTRIBUTES_PLATFORM_MOBILE} from '@/constants/session_attributes';
import {SessionAttributesManager} from '@/managers/session_attributes';
import type {WebSocketMessage} from '@/types/websocket';

import {parseField} from './parse_field';

type SessionPropertyField = {
  name?: string;
  type: string;
  attrs?: {enabled?: boolean; platforms?: string[]; ttl_seconds: number; grace_period_seconds: number};
};

/** The server wants to be told another fact about the device with each request, or one fewer. */
export function handleSessionAttributesPropertyFieldEvent(serverUrl: string, event: WebSocketMessage): void {
  if (event.data.object_type !== SESSION_ATTRIBUTES_OBJECT_TYPE) {
    return;
  }
  const field = parseField<SessionPropertyField>(event, 'property_field');
  if (!field?.name || !field.attrs) {
    return;
  }
  const {name, type} = field;
  const {enabled, platforms, ttl_seconds, grace_period_seconds} = field.attrs;
  if (enabled && platforms?.includes(SESSION_ATTRIBUTES_PLATFORM_MOBILE)) {
    SessionAttributesManager.upsertManifestField(serverUrl, {name, type, ttl_seconds, grace_period_seconds});
  } else {
    SessionAttributesManager.removeManifestField(serverUrl, name);
  }
}
