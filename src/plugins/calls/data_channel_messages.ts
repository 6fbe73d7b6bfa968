import {type Decoder, type Encoder} from '@msgpack/msgpack';

// What a real calls server calls these is not known yet, nor how it lays the message out. All of that is in this file,
// which the practice server shares.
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

/** A session description travels as its JSON text. */
export function encodeDCMsg(encoder: Encoder, kind: DCMessageType, payload?: unknown): Uint8Array<ArrayBuffer> {
  const content = kind === DCMessageType.SDP && typeof payload !== 'string' ? JSON.stringify(payload) : payload;
  return encoder.encode(content === undefined ? [kind] : [kind, content]);
}

export function decodeDCMsg(decoder: Decoder, bytes: ArrayBuffer | Uint8Array): {mt: DCMessageType; payload: unknown} {
  const [mt, payload] = decoder.decode(bytes) as [DCMessageType, unknown];
  return {mt, payload};
}
