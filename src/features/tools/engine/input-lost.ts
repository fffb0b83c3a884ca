import { AppException } from '../../../net/errors';

/** What a job needs can't be read or made; its message says so to the user. */
export class InputLost extends AppException {
  override readonly name = 'InputLost';
}
