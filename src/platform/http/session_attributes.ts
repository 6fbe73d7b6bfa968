import {HEADER_X_TAVRINELLE_SESSION_ATTRIBUTES} from '@/constants/headers';

import type {HttpHeaders} from './types';

export type SessionAttributeField = {name: string; type: string; ttl_seconds: number; grace_period_seconds: number};

const enabledServers = new Set<string>();
const manifests = new Map<string, SessionAttributeField[]>();
let stableValues = new Map<string, string>();

/** Facts about the device that a server's requests carry, as far as its manifest asks for them. */
export const sessionAttributes = {
  setSessionAttributesStableValues(values: Record<string, string>): void {
    stableValues = new Map(Object.entries(values));
  },
  setSessionAttributesEnabled(serverUrl: string, on: boolean): void {
    if (on) {
      enabledServers.add(serverUrl);
    } else {
      enabledServers.delete(serverUrl);
    }
  },
  setSessionAttributesManifest(serverUrl: string, fields: SessionAttributeField[]): void {
    manifests.set(serverUrl, fields);
  },
  upsertSessionAttributesField(serverUrl: string, field: SessionAttributeField): void {
    manifests.set(serverUrl, [...fieldsOtherThan(serverUrl, field.name), field]);
  },
  removeSessionAttributesField(serverUrl: string, name: string): void {
    manifests.set(serverUrl, fieldsOtherThan(serverUrl, name));
  },
  removeSessionAttributesServer(serverUrl: string): void {
    enabledServers.delete(serverUrl);
    manifests.delete(serverUrl);
  },
};

export function sessionAttributeHeaders(serverUrl: string): HttpHeaders {
  const fields = (enabledServers.has(serverUrl) && manifests.get(serverUrl)) || [];
  const values = fields.filter(({name}) => stableValues.has(name)).map(({name}) => [name, stableValues.get(name)]);
  return values.length > 0 ? {[HEADER_X_TAVRINELLE_SESSION_ATTRIBUTES]: asciiJson(Object.fromEntries(values))} : {};
}

function fieldsOtherThan(serverUrl: string, name: string): SessionAttributeField[] {
  return manifests.get(serverUrl)?.filter((field) => field.name !== name) ?? [];
}

/** Escapes all but ASCII characters, because others in a header would make every request fail. */
function asciiJson(value: unknown): string {
  return JSON.stringify(value).replace(/[^ -~]/g, (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`);
}
