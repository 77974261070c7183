/*
  Names that only views from outside packages call. The file of such a view imports them, and nothing in the app does. A build
  without such a view hasn't got them, so `Services` doesn't promise them. They stand on the classes of their owners, and ask
  `Orvia` for a service where these have `this`: a view may hand on a function without its owner.
*/
import './constants'
import './dialogs'
import './kinfold'
import './otherServices'
import './quizzes'
import './rest'
import './rootScope'
