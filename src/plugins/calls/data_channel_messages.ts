import {type Decoder, type Encoder} from '@msgpack/msgpack';

// The numbers and the layout of these messages are not confirmed by a real calls server yet. All of that is in this
// file, which the practice server uses, too.
export enum DCMessageType {
  Ping = 1,
  Pong,
  SDP,
  Lock,
  Unlock,
  LossRate,
  RoundTripTime,
  Jitter,
}

/** A session description is sent as its JSON text. */
export function encodeDCMsg(encoder: Encoder, kind: DCMessageType, payload?: unknown): Uint8Array<ArrayBuffer> {
  const content = kind === DCMessageType.SDP && typeof payload !== 'string' ? JSON.stringify(payload) : payload;
  return encoder.encode(content === undefined ? [kind] : [kind, content]);
}

export function decodeDCMsg(decoder: Decoder, bytes: ArrayBuffer | Uint8Array): {mt: DCMessageType; payload: unknown} {
  const [mt, payload] = decoder.decode(bytes) as [DCMessageType, unknown];
  return {mt, payload};
}
