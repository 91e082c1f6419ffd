import './node-global';
import './fast-powers';

export {
  AuthenticationDetails,
  CognitoUser,
  CognitoUserAttribute,
  CognitoUserPool,
  type CognitoUserSession,
  type ICognitoStorage,
  type UserData,
} from 'amazon-cognito-identity-js';
