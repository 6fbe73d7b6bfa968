/** As AudioModule.kt. Its `remove` changes nothing that could be heard. */
export function createSounds() {
  const heard = new Set<object>();

  class AudioPlayer {
    play() {
      heard.add(this);
    }
    pause() {
      heard.delete(this);
    }
    release() {
      heard.delete(this);
    }
  }
  return {heard, AudioPlayer};
}
