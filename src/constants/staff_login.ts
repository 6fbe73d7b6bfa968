/** A kind of sign-on of its own, which no server lists: through the firm's staff app. */
export const VESK_STAFF_SSO = 'VESK_STAFF';

export const STAFF_APP_LOGIN_URL = 'vesk-staff://chat-login';
export const CALLBACK_SCHEME = 'zovidore://';
/** Where the staff app answers. It knows this address by itself. */
export const CALLBACK_URL = `${CALLBACK_SCHEME}staff-login`;
export const STAFF_TICKET_ROUTE = '/plugins/vn.vesk.chat/api/v1/login/ticket';
