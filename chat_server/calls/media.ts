// These files need the WebRTC library, which is loaded with the first call only: most runs have no call.
export {createColleagues} from './colleagues';
export {MediaPeer} from './media_peer';
