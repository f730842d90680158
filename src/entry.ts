import './core/router/browser-history'
import './start'
