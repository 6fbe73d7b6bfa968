// What needs the WebRTC library, which is loaded with the first call: most runs have none.
export {createColleagues} from './colleagues';
export {MediaPeer} from './media_peer';
