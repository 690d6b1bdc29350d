#include "game/net/backend/maintainence_handler.hpp"

void MaintainenceHandler::Init() {
  RequestMaintainenceInformation();
  GetMyCountry();
}
void MaintainenceHandler::RequestMaintainenceInformation() {}
void MaintainenceHandler::GetMyCountry() {}
void MaintainenceHandler::GetMyCountryAgain() {}
void MaintainenceHandler::RequestOnboardingMaintainence(std::function<void(bool)> result) {
  isMaintainenceSuccess = std::move(result);
}
void MaintainenceHandler::OnboardingMaintainence() {}
void MaintainenceHandler::OnboardingMaintainenceFailuure() {
  if (isMaintainenceSuccess) isMaintainenceSuccess(false);
}
